#pragma once

#include <string>

// Drawings whose terminal went away before they were saved. They are kept beside Orve's settings.
std::string keepUnsaved();  // keeps the present one; answers in a sentence where it lies, or why it is lost
void tellOfUnsaved();       // where those lie that nobody was told of yet
