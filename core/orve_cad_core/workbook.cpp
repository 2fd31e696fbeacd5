#include <unistd.h>

#include "host/commandline.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/file.h"
#include "support/text.h"

namespace orve_cad_core {

namespace fs = std::filesystem;
using orve_ui_core::say;

bool EKSPORT_ARKUSZA = false;

namespace {

bool isWritable(const fs::path& folder) { return ::access(folder.c_str(), W_OK) == 0; }

fs::path documents() {
    auto home = support::homeFolder();
    return is_directory(home / "Documents") ? home / "Documents" : home;
}

bool declined() {
    auto answer = host::gcedGetString(false, orve_texts::T("wspolne.arkusz_prompt"));
    auto typed = support::upper(support::trim(answer.value));
    return typed.starts_with('N') || typed.starts_with('0');
}

}  // namespace

fs::path sciezka_obok_rysunku(std::string_view baza, std::string_view rozszerzenie) {
    fs::path drawing = host::hostPresent() ? host::gcdbWorkingDatabase()->getFilename() : "";
    auto folder = isWritable(drawing.parent_path()) ? drawing.parent_path() : documents();
    auto path = (folder / (drawing.empty() ? "rysunek" : drawing.stem())).string().append("-").append(baza);
    std::string number;
    for (int n = 1; fs::exists(path + number + std::string(rozszerzenie)); ++n) number = "-" + std::to_string(n);
    return path.append(number).append(rozszerzenie);
}

std::optional<fs::path> zapisz_zestawienie(const Columns& kolumny, const Workbook& workbook) try {
    auto rows = orve_xlsx_core::z_kolumn(kolumny);
    if (rows.empty()) return {};
    if (!workbook.stopka.empty()) rows.insert(rows.end(), {{}, {workbook.stopka}});
    auto path = sciezka_obok_rysunku(workbook.baza);
    orve_xlsx_core::zapisz(path, rows, workbook.tytul.empty() ? workbook.baza : workbook.tytul);
    return path;
} catch (const std::exception& error) {
    orve_boot::slad("orve_cad_core", "nie zapisalem arkusza", error);
    return {};
}

std::optional<fs::path> zaproponuj_arkusz(const Columns& kolumny, const Workbook& workbook) {
    if (!EKSPORT_ARKUSZA || !host::hostPresent() || kolumny.empty() || declined()) return {};
    auto path = zapisz_zestawienie(kolumny, workbook);
    if (path)
        say("wspolne.arkusz_zapisany", {path->string()});
    else
        say("wspolne.arkusz_nieudany");
    return path;
}

}  // namespace orve_cad_core
