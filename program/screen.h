#pragma once

#include <string>
#include <string_view>

// How texts of the command line lie on the screen: at a terminal, in a pipe and in the transcripts alike.
class Screen {
public:
    // Commands begin their texts with a line break; the first one is left out at the start of a line.
    std::string text(std::string_view printed) {
        if (atLineStart_ && printed.starts_with('\n')) printed.remove_prefix(1);
        std::string visible;
        for (char c : printed)
            if (static_cast<unsigned char>(c) >= 0x20 || c == '\n' || c == '\t')
                visible += c;  // no steering from files
        if (!visible.empty()) atLineStart_ = visible.ends_with('\n');
        return visible;
    }
    // A question stands on a line of its own.
    std::string question(std::string_view prompt) {
        const auto before = prompt.starts_with('\n') ? "" : newLine();  // first, since the prompt moves on
        return before + text(prompt);
    }
    std::string newLine() { return atLineStart_ ? "" : text("\n"); }
    void answered() { atLineStart_ = true; }

private:
    bool atLineStart_ = true;
};
