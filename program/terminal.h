#pragma once

#include "host/commands.h"

// Standard input and output as a command line. A person gets a line that can be edited, with the history of commands;
// piped answers are shown behind their prompts, so that the output reads the same.
bool personAtTerminal();
host::Terminal openTerminal();
