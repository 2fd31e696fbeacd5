#include <algorithm>
#include <exception>
#include <iterator>

#include "record.h"
#include "sources.h"

namespace orve_reactive_core {
namespace {

// Without sources, and without a function that knows better, nothing tells how a description is.
bool comparable(const Parsed& record) { return !record.handles.empty() || SYGNATURA().contains(record.typ); }

Answer answer(const std::optional<Parsed>& record) {
    if (!record) return {};
    if (!comparable(*record)) return {.typ = record->typ};
    const auto now = sygnatura_typu(record->typ, record->handles, dec_params(record->params));
    const bool same = now == record->sygnatura && now != kFailedSignature;
    return {same ? State::AKTUALNE : State::NIEAKTUALNE, record->typ, record->handles.size()};
}

std::optional<Parsed> parsed(GcDbObjectId oid) {
    return parse(contentOf(oid, "nie udalo sie odczytac danych opisu (typ, obiekty zrodlowe)"));
}

}  // namespace

std::function<void(GcDbObjectId, const Handles&)>& dodaj_tabele() {
    static std::function<void(GcDbObjectId, const Handles&)> watcher;
    return watcher;
}

Recorded zapisz_reakt(GcDbObjectId oid_tabeli, std::string_view typ, const Handles& handles, const Json& params) {
    Handles sources;
    std::ranges::remove_copy(handles, std::back_inserter(sources), "");
    auto sygnatura = sygnatura_typu(typ, sources, params);
    const bool ok = zapisz_sygnature(oid_tabeli, typ, payload_str(sygnatura, sources, params));
    if (ok && dodaj_tabele()) try {
            dodaj_tabele()(oid_tabeli, sources);
        } catch (const std::exception&) {  // the record is written all the same
        }
    return {ok, std::move(sygnatura)};
}

std::optional<Record> czytaj_reakt(GcDbObjectId oid_tabeli) { return parsed(oid_tabeli); }

Json czytaj_params(GcDbObjectId oid_tabeli) {
    const auto record = parse(contentOf(oid_tabeli, "nie udalo sie odczytac ustawien zapisanych przy opisie"));
    return dec_params(record ? record->params : "");
}

Answer stan_aktualnosci(GcDbObjectId oid_tabeli) { return answer(parsed(oid_tabeli)); }
Answer stan_z_otwartej(const host::GcDbObject& obj) { return answer(parse(tresc_z_xdata(obj))); }

Recomputed recompute_i_rebaseline(GcDbObjectId oid_tabeli) {
    const auto record = parsed(oid_tabeli);
    if (!record || !comparable(*record)) return Recomputed::BRAK;
    const auto& [typ, sygnatura, handles] = static_cast<const Record&>(*record);
    const auto function = RECOMPUTE().find(typ);
    if (function == RECOMPUTE().end()) return Recomputed::BRAK_FN;
    const auto params = dec_params(record->params);
    try {
        if (!function->second(oid_tabeli, handles, params)) return Recomputed::BLAD;
    } catch (const std::exception&) {
        return Recomputed::BLAD;
    }
    zapisz_sygnature(oid_tabeli, typ, payload_str(sygnatura_typu(typ, handles, params), handles, params));
    return Recomputed::PRZELICZONO;
}

}  // namespace orve_reactive_core
