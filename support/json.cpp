#include "support/json.h"

#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include <cmath>

#include "support/error.h"
#include "support/number.h"
#include "support/text.h"

namespace support {
namespace {

constexpr std::size_t kDeepest = 200;  // copying, writing and destroying a value take stack for each level

// Puts a value together from what the parser reports.
class Builder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
public:
    bool Null() { return put({}); }
    bool Bool(bool value) { return put(value); }
    bool String(const char* text, std::size_t size, bool) { return put(std::string(text, size)); }
    bool StartArray() { return open(Json::Array()); }
    bool StartObject() { return open(Json::Object()); }
    bool EndArray(std::size_t) { return close(); }
    bool EndObject(std::size_t) { return close(); }

    bool Key(const char* text, std::size_t size, bool) {
        key_.assign(text, size);
        return true;
    }

    bool RawNumber(const char* text, std::size_t size, bool) {
        std::string written(text, size);
        const bool usual = written.find_first_of("NI") == std::string::npos;  // the parser takes "NaN.5" as well
        return (usual || written == "NaN" || written == "Infinity" || written == "-Infinity") &&
               put(Json::Number{std::move(written)});
    }

    Json result() { return std::move(whole_); }

private:
    bool put(Json value) {
        place() = std::move(value);
        return true;
    }

    bool open(Json container) {
        if (open_.size() == kDeepest) throw ValueError("JSON nested too deeply");
        Json& opened = place();
        opened = std::move(container);
        open_.push_back(&opened);
        return true;
    }

    bool close() {
        open_.pop_back();
        return true;
    }

    Json& place() {
        if (open_.empty()) return whole_;
        if (auto* array = open_.back()->as<Json::Array>()) return array->emplace_back();
        return (*open_.back()->as<Json::Object>())[key_];
    }

    Json whole_;
    std::vector<Json*> open_;  // none moves: only the innermost one grows
    std::string key_;
};

class Writer {
public:
    explicit Writer(const JsonWriting& how) : how_(how) {}

    std::string text = {};

    void write(const Json& json, std::size_t level = 0) {
        if (json.isNull()) text += "null";
        if (auto* flag = json.as<bool>()) text += *flag ? "true" : "false";
        if (auto* number = json.as<Json::Number>()) text += number->written;
        if (auto* characters = json.as<std::string>()) quote(*characters);
        if (auto* array = json.as<Json::Array>())
            list("[]", *array, level, [&](const Json& item) { write(item, level + 1); });
        if (auto* object = json.as<Json::Object>())
            list("{}", *object, level, [&](const auto& member) {
                quote(member.first);
                text += how_.indent ? ": " : how_.colon;
                write(member.second, level + 1);
            });
    }

private:
    void list(std::string_view brackets, const auto& items, std::size_t level, const auto& writeOne) {
        text += brackets.front();
        std::string_view comma;
        for (const auto& item : items) {
            text += comma;
            comma = how_.indent ? "," : how_.comma;
            newLine(level + 1);
            writeOne(item);
        }
        if (!items.empty()) newLine(level);
        text += brackets.back();
    }

    void newLine(std::size_t level) {
        if (!how_.indent) return;
        text += how_.lineEnd;
        text.append(level * static_cast<std::size_t>(*how_.indent), ' ');
    }

    void quote(std::string_view characters) {
        constexpr std::string_view kShort = "\"\\\b\f\n\r\t", kLetters = "\"\\bfnrt";
        text += '"';
        while (!characters.empty()) {
            const char32_t character = takeCharacter(characters);
            const auto found = character < 0x80 ? kShort.find(static_cast<char>(character)) : kShort.npos;
            if (found != kShort.npos)
                (text += '\\') += kLetters[found];
            else if (character < ' ' || (character > '~' && how_.ascii))
                escape(character);
            else
                append(text, character);
        }
        text += '"';
    }

    void escape(char32_t character) {
        if (character > 0xFFFF) {  // a pair of surrogates
            escape(0xD7C0 + (character >> 10));
            character = 0xDC00 + (character & 0x3FF);
        }
        text += "\\u";
        for (int shift = 12; shift >= 0; shift -= 4) text += "0123456789abcdef"[character >> shift & 15];
    }

    const JsonWriting& how_;
};

}  // namespace

Json::Json(double value) : value_(Number{shortest(value)}) {
    if (!std::isfinite(value)) throw ValueError("JSON has no form for the number " + shortest(value));
}

std::optional<double> Json::number() const {
    auto* number = as<Number>();
    return number ? readReal(number->written) : std::nullopt;
}

const Json* Json::find(std::string_view key) const {
    auto* object = as<Object>();
    if (!object) return nullptr;
    const auto found = object->find(key);
    return found == object->end() ? nullptr : &found->second;
}

void Json::set(std::string_view key, Json value) {
    if (!as<Object>()) value_ = Object();
    as<Object>()->insert_or_assign(std::string(key), std::move(value));
}

Value Json::value() const {
    if (auto* flag = as<bool>()) return *flag;
    if (auto* text = as<std::string>()) return *text;
    if (auto* number = as<Number>()) {
        if (number->written.find_first_not_of("-0123456789") != std::string::npos)
            return readReal(number->written).value();
        if (auto whole = readWhole(number->written)) return *whole;
        return Value::Whole{number->written};
    }
    if (auto* array = as<Array>()) {
        Value::List list;
        for (const auto& item : *array) list.items.push_back(item.value());
        return list;
    }
    if (auto* object = as<Object>()) {
        Value::Map map;
        for (const auto& [key, item] : *object) map.items.emplace_back(key, item.value());
        return map;
    }
    return {};
}

Json readJson(std::string_view text, const JsonReading& how) {
    if (how.skipMark && text.starts_with("\uFEFF")) text.remove_prefix(3);
    constexpr auto kFlags = rapidjson::kParseIterativeFlag | rapidjson::kParseValidateEncodingFlag |
                            rapidjson::kParseNumbersAsStringsFlag | rapidjson::kParseNanAndInfFlag;
    rapidjson::MemoryStream stream(text.data(), text.size());
    rapidjson::Reader reader;
    Builder builder;
    const auto parsed = reader.Parse<kFlags>(stream, builder);
    if (parsed.IsError())
        throw ValueError(rapidjson::GetParseError_En(parsed.Code()) + (" (byte " + std::to_string(parsed.Offset())) +
                         ")");
    if (stream.Tell() < text.size()) throw ValueError("JSON with a zero byte");  // where the parser saw the end
    return builder.result();
}

std::string writeJson(const Json& json, const JsonWriting& how) {
    Writer writer(how);
    writer.write(json);
    return writer.text;
}

}  // namespace support
