#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/object.h"
#include "support/json.h"

// A description is whatever was drawn from other objects: a table, a legend, a point. Its extended data hold a record
// of these objects and are saved with the drawing, so that it can be told later whether the objects are still as they
// were.
namespace orve_reactive_core {

using host::GcDbObjectId;
using support::Json;

// Objects are recorded by their handles, "2A": ids do not outlive the open drawing.
using Handles = std::vector<std::string>;
std::optional<std::string> handle_z_oid(GcDbObjectId oid);

// Records a new description of a type such as "LEGW" with its sources, in order, and what its command wants back later.
// Texts of records hold no "|". The object must be closed: records of one that is open are refused.
struct Recorded {
    bool ok = false;
    std::string sygnatura;  // of the sources as they are now
};
Recorded zapisz_reakt(GcDbObjectId oid_tabeli, std::string_view typ, const Handles& handles, const Json& params = {});

struct Record {
    std::string typ, sygnatura;
    Handles handles;
};
std::optional<Record> czytaj_reakt(GcDbObjectId oid_tabeli);
Json czytaj_params(GcDbObjectId oid_tabeli);  // an empty object when there are none

// A short record: the type and a text of the command's own. Of a full record, the text is all behind the type.
struct ShortRecord {
    std::string typ, sygnatura;
};
bool zapisz_sygnature(GcDbObjectId oid, std::string_view typ, std::string_view sygnatura);
std::optional<ShortRecord> czytaj_sygnature(GcDbObjectId oid);
std::optional<ShortRecord> ma_nasza_xdata(const host::GcDbObject& obj);  // the same of an object that is open

// Opens an object for write and hands it over, also on a locked layer, which is then locked again. False when it cannot
// be opened.
bool zapisz_obiekt(GcDbObjectId oid, const std::function<void(host::GcDbObject&)>& fn);

enum class State {
    AKTUALNE,     // the sources are as recorded
    NIEAKTUALNE,  // one of them was changed or erased
    BRAK          // no description, or one without sources
};
struct Answer {
    State stan = State::BRAK;
    std::optional<std::string> typ = {};
    std::size_t sourceCount = 0;  // how many sources it has
};
Answer stan_aktualnosci(GcDbObjectId oid_tabeli);
Answer stan_z_otwartej(const host::GcDbObject& obj);

// What tools can add for a type of description: how it is drawn anew, which answers whether that was done, and a
// signature in place of the extents of its sources.
using Recompute = std::function<bool(GcDbObjectId, const Handles&, const Json& params)>;
using Signature = std::function<std::string(const Handles&, const Json& params)>;
void zarejestruj_recompute(std::string_view typ, Recompute fn);
void zarejestruj_sygnature(std::string_view typ, Signature fn);

enum class Recomputed { PRZELICZONO, BRAK_FN, BRAK, BLAD };  // done, no function for the type, no sources, failed
Recomputed recompute_i_rebaseline(GcDbObjectId oid_tabeli);

// A tool that watches descriptions by itself sets this; it is then told of each new one and its sources.
std::function<void(GcDbObjectId, const Handles&)>& dodaj_tabele();

}  // namespace orve_reactive_core
