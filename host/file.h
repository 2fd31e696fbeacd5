#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace host {

void newDrawing();
bool unsavedChanges();

// Both answer what was left out or repaired, one sentence each. They throw an error with a plain text, and the drawing,
// or the old file, is then as it was.
std::vector<std::string> openDrawing(const std::filesystem::path&);
std::vector<std::string> saveDrawing(const std::filesystem::path&);

// The file that is meant by a name without its ending, or the name itself when there is none; a name with its ending.
std::filesystem::path findDrawing(const std::filesystem::path& typed);
std::filesystem::path withEnding(std::filesystem::path);
// Whether somebody else wrote the drawing's file since it was opened or saved here.
bool changedByOthers();

}  // namespace host
