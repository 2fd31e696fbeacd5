#include <cstdlib>
#include <filesystem>
#include <string>

#include "host/commandline.h"
#include "orve_boot.h"
#include "orve_ui_core.h"

// ORVE_DIAG describes the environment for support, who search for these lines word by word. Some ask for an embedded
// Python: the commands here need none, and what belongs to it is reported as missing.
namespace orve_diag_impl {

namespace {

void print(const std::string& line) { host::gcutPrintf("\n" + line); }

void diag() {
    auto program = std::filesystem::read_symlink("/proc/self/exe").string();
    const char* home = std::getenv("PYTHONHOME");
    print("===== ORVE_DIAG — srodowisko Pythona GstarCAD =====");
    print("python.exe : " + program);
    print("wersja     : " + orve_boot::zainstalowana_wersja());
    print(std::string("PYTHONHOME : ") + (home ? home : "(brak)"));
    print("win32com   : BRAK (ModuleNotFoundError: No module named 'win32com')  <- COM NIEDOSTEPNY");
    print("sys.path[:4]:");
    print("   " + orve_boot::modulesFolder().string());
    print("ORVE-DIAG-VERDICT: python=" + program + " pywin32=BRAK");
}

}  // namespace
}  // namespace orve_diag_impl

extern "C" void orve_diag_impl_load() { orve_ui_core::add({"ORVE_DIAG", "ORVE_DIAG", &orve_diag_impl::diag}); }
