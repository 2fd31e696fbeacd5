#include <algorithm>
#include <exception>
#include <set>

#include "definitions.h"
#include "host/commandline.h"
#include "host/commands.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/error.h"
#include "support/text.h"

// Names the anonymous blocks that other programs leave behind: those that draw the same become one block.
namespace orve_anonblock_impl {

using namespace host;
using orve_anonblock_core::Group;
using orve_texts::T;

namespace {

void p(std::string_view klucz, std::initializer_list<support::Value> wartosci = {}) {
    orve_ui_core::say(klucz, wartosci);
    gcutPrintf("\n");
}

// The variants of a dynamic block are nameless, too, but with another name they would no longer be variants.
References anonymousReferences() {
    References anonimy;
    for (auto& [name, references] : orve_cad_core::wstawienia_blokow(false)) {
        if (!orve_anonblock_core::czy_anonim(name)) continue;
        const auto first = gcdbGetObjectId(references.front());
        if (!first || !GcDbDynBlockReference(*first).isDynamicBlock()) anonimy.emplace(name, std::move(references));
    }
    return anonimy;
}

std::vector<Group> recognise(const References& anonimy) {
    const auto blocks = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead);
    return groupByPicture(**blocks, anonimy);
}

void printSummary(const std::vector<Group>& grupy, const References& anonimy) {
    const auto [definitions, shapes] = orve_anonblock_core::liczby(grupy);
    p("anonim.msg_podsumowanie", {definitions, shapes});
    for (std::size_t i = 0; i < grupy.size(); ++i) {
        std::size_t references = 0;
        for (const auto& name : grupy[i].nazwy) references += anonimy.at(name).size();
        p("anonim.msg_typ", {i + 1, grupy[i].nazwy.size(), references});
    }
}

// Only a plain no is one: Escape at this question means yes, as Enter does.
bool isRefused() {
    const auto typed = gcedGetString(false, T("anonim.prompt_nadac"));
    return typed && support::upper(support::trim(typed.value)).starts_with('N');
}

std::string askStem() {
    const auto usual = T("anonim.rdzen_domyslny");
    const auto typed = gcedGetString(false, support::fill(T("anonim.prompt_rdzen"), usual));
    return orve_anonblock_core::oczysc_rdzen(typed ? typed.value : "", usual);
}

// In upper case, as the new ones are: the drawing knows no difference.
std::set<std::string> takenNames() {
    std::set<std::string> names;
    for (const auto& name : gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead)->names())
        names.insert(support::upper(name));
    return names;
}

bool nadaj_nazwe(std::string_view wzorzec, std::string_view nowa) {
    const auto blocks = gcdbWorkingDatabase()->getBlockTable(GcDb::kForWrite);
    if (!blocks) return false;
    const auto definition = blocks.value->getAt(wzorzec, GcDb::kForWrite);
    return definition && definition.value->setName(nowa) == Gcad::eOk;
}

// A reference that cannot be changed keeps its block, which stays in the drawing.
bool przepnij(gds_name reference, const std::string& nowa) try {
    auto groups = gcdbEntGet(reference);
    if (!groups) return false;
    std::ranges::find(*groups, 2, &resbuf::restype)->setString(nowa);
    return gcdbEntMod(*groups) == RTNORM;
} catch (const std::exception&) {
    return false;
}

// How many references show the block with the new name now.
std::size_t nameGroup(const Group& group, const std::string& nowa, const References& anonimy) {
    std::size_t shown = anonimy.at(group.nazwy.front()).size();
    for (std::size_t i = 1; i < group.nazwy.size(); ++i)
        for (const auto reference : anonimy.at(group.nazwy[i])) shown += przepnij(reference, nowa);
    return shown;
}

void anonim() try {
    const auto anonimy = anonymousReferences();
    if (anonimy.empty()) return p("anonim.msg_brak");
    const auto grupy = recognise(anonimy);
    if (grupy.empty()) return p("anonim.msg_brak_ksztaltow");
    printSummary(grupy, anonimy);
    if (isRefused()) return p("anonim.msg_bez_zmian");
    const auto czlon = askStem();

    auto zajete = takenNames();
    std::size_t zrobione = 0;
    for (std::size_t i = 0; i < grupy.size(); ++i) {
        const auto nowa = orve_anonblock_core::nazwa_dla_grupy(i + 1, zajete, czlon);
        zajete.insert(nowa);
        if (!nadaj_nazwe(grupy[i].nazwy.front(), nowa)) {
            p("anonim.msg_nie_nadano", {nowa});
            continue;
        }
        const auto ile = nameGroup(grupy[i], nowa, anonimy);
        zrobione += ile;
        p("anonim.msg_nadano", {nowa, ile});
    }
    if (zrobione == 0) commandFailed();
    p("anonim.msg_gotowe", {zrobione});
} catch (const std::exception& error) {
    commandFailed();
    p("anonim.msg_blad", {support::kindOf(error), error.what()});
}

}  // namespace
}  // namespace orve_anonblock_impl

extern "C" void orve_anonblock_impl_load() {
    host::command({"ORVE_ANONIM", "ORVE_DEANON", "ORVE", &orve_anonblock_impl::anonim});
}
