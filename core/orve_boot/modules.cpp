#include <dlfcn.h>

#include <set>

#include "host/commandline.h"
#include "orve_boot.h"
#include "support/error.h"
#include "support/file.h"

namespace orve_boot {

namespace {

constexpr std::string_view kEnding = ".so";

// Libraries stay open until the program ends: their commands do, too.
void* open(const std::filesystem::path& library) {
    auto* opened = ::dlopen(library.c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!opened) throw support::OSError(::dlerror());
    return opened;
}

template <class Function> Function* find(void* library, const std::string& name) {
    return reinterpret_cast<Function*>(::dlsym(library, name.c_str()));
}

void load(const std::filesystem::path& library) {
    if (auto* addCommands = find<void()>(open(library), library.stem().string() + "_load")) addCommands();
}

}  // namespace

std::filesystem::path modulesFolder() { return support::folderOf(&install_dir); }

void loadModules(const std::filesystem::path& folder) {
    std::set<std::filesystem::path> modules;  // in the same order everywhere
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().filename().string().ends_with("_impl.so")) modules.insert(entry.path());
    for (const auto& module : modules) try {
            load(module);
        } catch (const std::exception& error) {
            slad("orve_boot", module.stem().string(), error);
            host::gcutPrintf("\n" + module.stem().string() + " could not be loaded: " + error.what());
        }
}

std::vector<std::string> selftests() {
    std::set<std::string> modules;
    for (const auto& entry : std::filesystem::directory_iterator(modulesFolder()))
        if (const auto name = entry.path().stem().string();
            entry.path().extension() == kEnding && find<int()>(open(entry.path()), name + "_selftest"))
            modules.insert(name);
    return {modules.begin(), modules.end()};
}

int runSelftest(std::string_view module) {
    auto library = modulesFolder() / std::string(module).append(kEnding);
    if (module.find('/') != module.npos || !exists(library))
        throw support::ValueError("There is no module " + std::string(module) + ".");
    auto* selftest = find<int()>(open(library), std::string(module) + "_selftest");
    if (!selftest) throw support::ValueError("The module " + std::string(module) + " has no self-test.");
    return selftest();
}

}  // namespace orve_boot
