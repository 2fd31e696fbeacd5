#include <gtest/gtest.h>

#include "host/file.h"
#include "host/testing.h"
#include "support/file.h"
#include "support/test_display.h"
#include "support/test_python.h"

extern "C" void orve_layersfromfile_impl_load();

namespace {

using LayersFromFile = support::WindowTest;

TEST_F(LayersFromFile, AreChosenInADialogAndSeenByOtherPrograms) {
    host::test::reset();
    orve_layersfromfile_impl_load();
    const support::TemporaryFolder folder;
    const auto standard = folder.path() / "standard [1].csv", drawing = folder.path() / "a.dxf";
    support::replaceFile(standard,
                         "Nazwa;Kolor;Typ linii;Grubość\nA-ŚCIANY;czerwony;ciągła;0,5\nA-OSIE;30;osiowa;13\nA-OPISY");

    support::Window::whenShown([&](auto& tk) { tk("event", "generate", ".__tk_filedialog", "<Escape>"); });
    EXPECT_EQ(host::test::run("ORVE_WZP\n"), "\n[ORVE_WZP] Nie wskazano pliku — nic nie zmieniam.");
    support::Window::whenShown([&](auto& tk) { tk("set", "tk::Priv(selectFilePath)", standard.string()); });
    EXPECT_NE(host::test::run("ORVE_WZP\n\n").find("założonych 3, już było 0"), std::string::npos);
    EXPECT_EQ(host::test::openObjects(), 0);

    host::saveDrawing(drawing);
    EXPECT_EQ(
        support::pythonPrints(
            "import sys, ezdxf\n"
            "for layer in ezdxf.readfile(sys.argv[1]).layers:\n"
            "    its = layer.dxf\n"
            "    if its.name.startswith('A-'): print(its.name, its.color, its.linetype, its.lineweight, its.plot)",
            drawing),
        "A-ŚCIANY 1 Continuous 50 1\n"
        "A-OSIE 30 CENTER 13 1\n"
        "A-OPISY 7 Continuous -3 1\n");
}

}  // namespace
