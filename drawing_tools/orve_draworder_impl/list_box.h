#pragma once

#include <cstddef>
#include <optional>
#include <string>

#include "layout.h"
#include "support/window.h"

namespace orve_draworder_impl {

// A list in a window, in a frame with its scroll bar, which has the keys when the window opens.
class ListBox {
public:
    ListBox(support::Window& window, const std::string& frame, int width, std::size_t height);
    void show(const Layers& rows, std::size_t selected);
    std::optional<std::size_t> selected() const;
    const std::string& path() const { return path_; }

private:
    support::Window& tk;
    std::string path_;
};

}  // namespace orve_draworder_impl
