#pragma once

#include <array>
#include <cstdio>
#include <filesystem>
#include <string>
#include <string_view>

#include "support/text.h"

namespace support {

// What a Python script prints, errors included; the file is its sys.argv[1]. With ezdxf and openpyxl, programs that
// nobody here wrote can look at our drawings and workbooks.
inline std::string pythonPrints(std::string_view script, const std::filesystem::path& file) {
    // On a busy machine the library of fonts tells that it takes a while.
    std::string quietly = "import logging; logging.getLogger('matplotlib').setLevel('ERROR')\n";
    quietly += script;
    auto word = [](std::string_view text) { return " '" + replaceAll(text, "'", "'\\''") + "'"; };
    auto* output = popen(("/usr/bin/python3 -c" + word(quietly) + word(file.string()) + " 2>&1").c_str(), "r");
    std::string printed;
    std::array<char, 4096> piece{};
    while (std::fgets(piece.data(), piece.size(), output)) printed += piece.data();
    pclose(output);
    return printed;
}

}  // namespace support
