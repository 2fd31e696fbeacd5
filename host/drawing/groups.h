#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/entdata.h"
#include "host/values.h"

// Objects as lists of groups, and what can be read from these without the drawing.
namespace host {

// Every object is a list of groups, as in the drawing file; the classes of the other headers are views on it.
struct Object {
    std::uint64_t handle = 0, owner = 0, extensionDictionary = 0;
    std::string type = {};            // group 0: "LINE", "LAYER", "DICTIONARY"; a symbol table is a "TABLE"
    std::vector<resbuf> groups = {};  // after the owner, in the order of the file, class markers (100) in place
    std::vector<std::pair<std::string, std::vector<resbuf>>> xdata = {};  // by application, without group 1001
    std::vector<std::uint64_t> reactors = {};                             // objects that want to hear of changes
    // Records of a table, entities of a block record, in order of creation. Erased ones stay, so it only grows.
    std::vector<std::uint64_t> members = {};
    std::vector<Object> parts = {};               // BLOCK and ENDBLK of a block record, ATTRIB of a reference, VERTEX
    std::vector<std::vector<resbuf>> cells = {};  // of a native table; see native_table.h
    bool erased = false, fromFile = false, writer = false;  // `writer`: it is open for write
    std::uint32_t step = 0;                                 // the undo step that keeps its former state
    std::uint32_t revision = 0;                             // rises with every change
};

// The first group of that code, in the part that follows a class marker (or anywhere); null when there is none.
const resbuf* findGroup(const Object&, int code, std::string_view marker = {});
// Replaces that group, or puts it at the end of the marker's part; removes it.
void putGroup(Object&, std::string_view marker, resbuf);
void dropGroup(Object&, std::string_view marker, int code);
void putName(Object& record, std::string_view name);  // into it and, for a block, into its BLOCK
// The group's value, or another when it is missing or of another kind.
std::string textOf(const Object&, int code, std::string_view otherwise = {}, std::string_view marker = {});
double realOf(const Object&, int code, double otherwise = 0, std::string_view marker = {});
std::int64_t wholeOf(const Object&, int code, std::int64_t otherwise = 0, std::string_view marker = {});
GcGePoint3d pointIn(const resbuf&, GcGePoint3d otherwise = {});  // a flat one has no height of its own
GcGePoint3d pointOf(const Object&, int code, GcGePoint3d otherwise = {}, std::string_view marker = {});
std::string nameOf(const Object&);  // of a record, or of the block that a reference shows: group 2
std::uint64_t handleOf(const Object&, int code, std::string_view marker = {});  // groups hold handles as texts
std::vector<std::uint64_t> handlesOf(const Object&, int code);                  // in all groups of that code

// Entries of a dictionary: keys and handles. Letter case of keys is ignored; 0: there is none.
std::vector<std::pair<std::string_view, std::uint64_t>> entriesOf(const Object& dictionary);
std::uint64_t entryOf(const Object& dictionary, std::string_view key);
void putEntry(Object& dictionary, std::string_view key, std::uint64_t handle);  // in place of one of that key
void dropEntries(Object& dictionary, const std::function<bool(std::uint64_t handle)>& unwanted);

bool finite(const GcGePoint3d&);
bool finite(std::span<const resbuf>);          // all numbers: with any other a file could not be read again
std::string handleText(std::uint64_t handle);  // "2A"
std::optional<std::uint64_t> readHandle(std::string_view text);  // not 0
std::string trueClass(const Object&);                            // "GcDbLine"
bool isKindOf(const Object&, std::string_view className);
bool isEntity(const Object&);
bool isRecord(const Object&);  // of a symbol table
bool isSpace(const Object&);   // the block record of model space or of a layout
bool isFixed(const Object&);   // a record that every drawing holds and much relies on: it keeps its name and stays
// Groups from 10 up to this one hold places of an entity, those above it directions. 0: that is not known.
int lastPlaceOf(const Object& entity);

// Records as the drawing program makes them.
Object newRecord(std::string_view type, std::string_view marker, std::vector<resbuf> groups);
Object newLayer();
Object newBlock(std::string_view name);  // an empty definition

}  // namespace host
