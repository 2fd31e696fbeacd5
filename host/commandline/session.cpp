#include "host/commandline/session.h"

#include <utility>
#include <vector>

#include "host/classes/opening.h"
#include "support/number.h"
#include "support/text.h"

namespace host {

Session& session() {
    static Session current;
    store();  // throws when there is no host
    return current;
}

std::optional<std::string> Session::read(std::string_view prompt, bool wholeLine) {
    if (!rest) {
        std::optional<std::string> line;
        if (!lines.empty()) {
            line = std::move(lines.front());
            lines.pop_front();
        } else if (terminal && !inputEnded) {
            line = terminal->readLine(prompt);
            inputEnded = !line;
        }
        if (line) rest = support::trim(*line);
    }
    if (rest == "^C") {
        rest.reset();
        lines.clear();
        queued.clear();
    }
    if (!rest) return {};

    constexpr std::string_view kBlanks = " \t";
    auto end = wholeLine ? std::string::npos : rest->find_first_of(kBlanks);
    auto answer = rest->substr(0, end);
    if (end == std::string::npos)
        rest.reset();
    else
        rest->erase(0, rest->find_first_not_of(kBlanks, end));
    return answer;
}

void Session::print(std::string_view text) {
    if (terminal)
        terminal->write(text);
    else
        unread += text;
}

std::optional<GcGePoint3d> readPoint(std::string_view typed) {
    auto pieces = support::split(typed, ',');
    if (pieces.size() != 2 && pieces.size() != 3) return {};
    std::vector<double> numbers;
    for (auto piece : pieces) {
        auto number = support::readReal(piece);
        if (!number) return {};
        numbers.push_back(*number);
    }
    GcGePoint3d point{numbers[0], numbers[1], numbers.size() == 3 ? numbers[2] : 0};
    if (!finite(point)) return {};
    return point;
}

void refuse(std::string_view typed, std::string_view why) {
    session().rest.reset();
    session().print("\n\"" + std::string(typed).append("\" ").append(why));
}
void refusePoint(std::string_view typed) { refuse(typed, "is no point. Type x,y such as 10,5."); }

}  // namespace host
