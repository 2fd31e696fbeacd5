#include "long_text.h"

#include <vector>

#include "host/dictionary.h"
#include "orve_downcast_core.h"
#include "record.h"
#include "support/text.h"

namespace orve_reactive_core {

using orve_downcast_core::as_klasa;
namespace Gcad = host::Gcad;
namespace GcDb = host::GcDb;

namespace {

constexpr int kPiece = 1;  // the group of each piece of the text

}  // namespace

Gcad::ErrorStatus putLongText(host::GcDbObject& object, std::string_view text) {
    if (object.extensionDictionary().isNull()) object.createExtensionDictionary();
    const auto opened = host::gcdbOpenObject(object.extensionDictionary(), GcDb::kForWrite);
    auto dictionary = as_klasa<host::GcDbDictionary>(*opened.value);
    if (!dictionary) return Gcad::eFailed;

    std::vector<host::resbuf> pieces;
    while (!text.empty()) {
        const auto piece = support::cut(text, 250);  // other programs read up to 255
        pieces.push_back({kPiece, std::string(piece)});
        text.remove_prefix(piece.size());
    }
    return dictionary->setAt(APP, *host::GcDbXrecord::make(pieces)).status;
}

std::string longTextOf(const host::GcDbObject& object) {
    std::string text;
    if (object.extensionDictionary().isNull()) return text;
    const auto opened = host::gcdbOpenObject(object.extensionDictionary(), GcDb::kForRead);
    const auto dictionary = as_klasa<host::GcDbDictionary>(*opened.value);
    if (!dictionary) return text;
    const auto found = dictionary->getAt(APP, GcDb::kForRead);
    if (const auto record = as_klasa<host::GcDbXrecord>(*found.value))
        for (const auto& group : record->groups())
            if (group.restype == kPiece) text += group.rstring();
    return text;
}

}  // namespace orve_reactive_core
