#include <filesystem>
#include <ranges>
#include <vector>

#include "host/commandline.h"
#include "host/commands.h"
#include "orve_layerfile_core.h"
#include "orve_stdlayers_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/error.h"
#include "support/number.h"
#include "support/text.h"

// Creates the layers of a client's standard, after showing what was understood of it.
namespace orve_layersfromfile_impl {

using orve_layerfile_core::Layer;
using orve_layerfile_core::Standard;
using orve_texts::T;
using orve_ui_core::say, orve_ui_core::sayFailed;

namespace {

constexpr std::size_t MAX_OSTRZEZEN = 12, kExamples = 6;  // what is told one by one

std::optional<Standard> readStandard(const std::string& path) {
    std::vector<orve_layerfile_core::Row> rows;
    try {
        rows = orve_layerfile_core::czytaj_plik(path);
    } catch (const std::exception& error) {
        sayFailed("wzp.msg_blad_odczytu", {support::kindOf(error), error.what()});
        return {};
    }
    return orve_layerfile_core::zinterpretuj(rows);
}

void show(const std::vector<std::string>& notes) {
    for (const auto& note : notes | std::views::take(MAX_OSTRZEZEN)) say("wzp.msg_uwaga", {note});
    if (notes.size() > MAX_OSTRZEZEN) say("wzp.msg_uwag_wiecej", {notes.size() - MAX_OSTRZEZEN});
}

void show(const std::vector<Layer>& warstwy) {
    for (const auto& layer : warstwy | std::views::take(kExamples)) {
        const double width = layer.lineweight.value_or(0);
        say("wzp.msg_przyklad", {layer.name, layer.colour, layer.linetype, width > 0 ? support::fixed(width, 2) : "-"});
    }
    if (warstwy.size() > kExamples) say("wzp.msg_i_dalej", {warstwy.size() - kExamples});
}

// Everything but a no is a yes. In all languages no begins with N; on a Greek keyboard that is Nu.
bool isConfirmed() {
    auto answer = host::gcedGetString(false, T("wzp.prompt_zaloz"));
    const auto said = support::upper(support::trim(*answer));
    return !answer || !(said.starts_with("N") || said.starts_with("Ν"));
}

void createLayers(const std::vector<Layer>& warstwy) {
    std::vector<orve_stdlayers_core::LayerSpec> specs;
    specs.reserve(warstwy.size());
    for (const auto& layer : warstwy) specs.push_back({layer.name, layer.colour, layer.linetype, layer.lineweight});
    const auto [created, existing] = orve_stdlayers_core::utworz_liste(specs);
    say("wzp.msg_gotowe", {created, existing});
}

void wzp() {
    const auto path = orve_ui_core::askForFile({.title = T("wzp.dialog_tytul"),
                                                .extensions = "xlsx;csv;txt",
                                                .question = T("wzp.prompt_sciezka"),
                                                .these = T("wzp.filtr_arkusze"),
                                                .all = T("wzp.filtr_wszystkie")});
    if (!path || path->empty()) return say("wzp.msg_anulowano");
    std::error_code ignored;
    if (!std::filesystem::is_regular_file(*path, ignored)) return sayFailed("wzp.msg_nie_ma_pliku", {*path});

    const auto standard = readStandard(*path);
    if (!standard) return;
    show(standard->notes);
    if (standard->warstwy.empty()) return host::commandFailed();
    say("wzp.msg_znaleziono", {standard->warstwy.size(), std::filesystem::path(*path).filename().string()});
    show(standard->warstwy);
    if (!isConfirmed()) return say("wzp.msg_bez_zmian");
    createLayers(standard->warstwy);
}

}  // namespace
}  // namespace orve_layersfromfile_impl

extern "C" void orve_layersfromfile_impl_load() {
    orve_ui_core::add({"ORVE_WZP", "ORVE_LAYERS_FROM_FILE", &orve_layersfromfile_impl::wzp, "wzp.msg_blad"});
}
