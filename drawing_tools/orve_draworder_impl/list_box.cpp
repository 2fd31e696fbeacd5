#include "list_box.h"

#include "support/number.h"

namespace orve_draworder_impl {

ListBox::ListBox(support::Window& window, const std::string& frame, int width, std::size_t height)
    : tk(window), path_(frame + ".rows") {
    const auto bar = frame + ".bar";
    tk("ttk::frame", frame);
    tk("listbox", path_, "-width", width, "-height", height, "-exportselection", false, "-yscrollcommand",
       tk.list({bar, "set"}));
    tk("ttk::scrollbar", bar, "-command", tk.list({path_, "yview"}));
    tk("pack", bar, "-side", "right", "-fill", "y");
    tk("pack", path_, "-side", "left", "-fill", "both", "-expand", true);
    tk("focus", path_);
}

void ListBox::show(const Layers& rows, std::size_t selected) {
    tk(path_, "delete", 0, "end");
    for (const auto& row : rows) tk(path_, "insert", "end", row);
    if (rows.empty()) return;
    tk(path_, "selection", "set", selected);
    tk(path_, "activate", selected);  // from where the arrow keys go on
    tk(path_, "see", selected);
}

std::optional<std::size_t> ListBox::selected() const {
    const auto row = support::readWhole(tk(path_, "curselection"));
    return row ? std::optional(static_cast<std::size_t>(*row)) : std::nullopt;
}

}  // namespace orve_draworder_impl
