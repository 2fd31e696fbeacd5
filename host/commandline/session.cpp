#include "host/commandline/session.h"

#include <cmath>
#include <numbers>
#include <utility>
#include <vector>

#include "host/classes/opening.h"
#include "support/number.h"
#include "support/text.h"
#include "support/window.h"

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
    if (end == std::string::npos) {
        rest.reset();
        letWindowsOpen();
    } else {
        rest->erase(0, rest->find_first_not_of(kBlanks, end));
    }
    return answer;
}

void Session::letWindowsOpen() {
    if (std::exchange(windowsWait, false)) support::Window::enable(true);
}

void Session::print(std::string_view text) {
    if (terminal)
        terminal->write(text);
    else
        unread += text;
}

void Session::stopScript(std::string_view why) {
    failed = true;
    if (!terminal || !terminal->script) return;
    stopped = why;
    inputEnded = true;
    rest.reset();
    lines.clear();
}

std::optional<GcGePoint3d> readPoint(std::string_view typed) {
    auto& last = store().lastPoint;
    const bool relative = typed.starts_with('@'), polar = typed.find('<') != std::string_view::npos;
    auto pieces = support::split(typed.substr(relative ? 1 : 0), polar ? '<' : ',');
    if (pieces.size() != 2 && (polar || pieces.size() != 3)) return {};
    std::vector<double> numbers;
    for (auto piece : pieces) {
        auto number = support::readReal(piece);
        if (!number) return {};
        numbers.push_back(*number);
    }
    GcGePoint3d point{numbers[0], numbers[1], numbers.size() == 3 ? numbers[2] : 0};
    if (polar) {
        const double angle = numbers[1] * std::numbers::pi / 180;
        point = {numbers[0] * std::cos(angle), numbers[0] * std::sin(angle), 0};
    }
    if (relative) point = {last.x + point.x, last.y + point.y, last.z + point.z};
    if (!finite(point)) return {};
    return last = point;
}

void refuse(std::string_view typed, std::string_view why) {
    commandFailed();
    session().rest.reset();
    session().print("\n\"" + std::string(typed).append("\" ").append(why));
}
void refusePoint(std::string_view typed) {
    refuse(typed, "is no point. Type x,y such as 10,5, or @10,5 from the last point.");
}

}  // namespace host
