#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "host/commands.h"

// The drawing program's own commands.
namespace host {

std::span<const Command> builtIns();

// One function each, in a file for each subject.
namespace builtins {

// file_commands.cpp
void startAnew();
void open();
void save();
void saveAs();
void quit();

// drawing_commands.cpp
void line();
void polyline();
void listObjects();
void eraseObjects();
void flattenObjects();
void setLinetypeOfObjects();
void group();

// layer_commands.cpp
void layer();

// What they all say and ask.
void say(std::string_view sentence);
void sayFailed(std::string_view sentence);                                           // see commandFailed
std::optional<std::string> ask(std::string_view prompt, bool blanksAllowed = true);  // nothing for Enter alone
bool agree(const std::string& question);
std::optional<std::string> askForLinetype();  // one of the drawing, which takes the usual ones from their file

}  // namespace builtins
}  // namespace host
