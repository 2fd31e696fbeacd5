#include "host/file.h"
#include "host/store.h"

namespace host {

void newDrawing() { replaceStore(emptyStore()); }

}  // namespace host
