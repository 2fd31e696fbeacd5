#include "unsaved.h"

#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <system_error>

#include "host/commandline.h"
#include "host/file.h"
#include "orve_boot.h"
#include "support/clock.h"

namespace {

// Ends the name of an empty file beside each drawing that nobody was told of yet.
constexpr const char* kUntold = ".new";

}  // namespace

std::string keepUnsaved() try {
    const auto folder = std::filesystem::absolute(orve_boot::install_dir());
    // Several sessions can end in the same second.
    const auto file = folder / (support::localTime("unsaved-%Y%m%d-%H%M%S-") + std::to_string(::getpid()) + ".dxf");
    ::umask(077);  // the drawing may have lain where others cannot read it
    create_directories(folder);
    host::saveDrawing(file);
    const std::ofstream untold(file.string() + kUntold);
    return "What was not saved lies in " + file.string() + ".";
} catch (const std::exception& error) {
    return std::string("Changes that were not saved are lost: ") + error.what();
}

void tellOfUnsaved() {
    std::error_code failed;
    for (const auto& entry : std::filesystem::directory_iterator(orve_boot::install_dir(), failed)) {
        const auto file = std::filesystem::absolute(entry.path()).string();
        if (file.ends_with(".dxf") && std::filesystem::remove(file + kUntold, failed))
            host::gcutPrintf("\nA drawing was not saved before its terminal went away. It lies in\n" + file);
    }
}
