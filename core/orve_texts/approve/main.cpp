#include <iostream>

#include "catalogue.h"

// Signs the Polish texts as they are now into the given file.
int main(int, char** arguments) { std::cout << orve_texts::przepodpisz(arguments[1]) << " translations approved\n"; }
