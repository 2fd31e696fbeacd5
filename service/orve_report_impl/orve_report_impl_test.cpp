#include <gtest/gtest.h>

#include <filesystem>

#include "host/test_drawing.h"
#include "orve_boot.h"
#include "sources.h"
#include "support/file.h"
#include "support/text.h"

extern "C" void orve_report_impl_load();

namespace orve_report_impl {
namespace {

using Report = host::test::Drawing;

TEST_F(Report, HoldsWhatSupportNeedsAndNoSecrets) {
    orve_report_impl_load();
    ::setenv("HOME", "/nowhere", 1);
    EXPECT_NE(host::test::run("ORVE_RAPORT\n").find("[ORVE_RAPORT BLAD] OSError"), std::string::npos);
    ::setenv("HOME", home.path().c_str(), 1);

    const auto data = home.path() / "data", folder = data / "ORVE";
    create_directories(folder);
    create_directories(home.path() / "Pulpit");
    ::setenv("LOCALAPPDATA", data.c_str(), 1);
    support::replaceFile(folder / "install-log-a.txt", "an older one");
    support::replaceFile(folder / "install-log-b.txt", "Pobrano\r\nhttps://ann:word@maps.example/a?key=12\r\n");
    create_directory(folder / "install-log-folder.txt");
    last_write_time(folder / "install-log-a.txt", std::filesystem::file_time_type::min());
    last_write_time(folder / "install-log-folder.txt",
                    std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
    support::replaceFile(orve_boot::install_dir() / "current.json",
                         R"({"wersja": "1.2", "wms": {"proby": 2, "url": "https://maps.example/?key=12"},)"
                         R"( "Źródło": "płyta", "serwery": [{"czynny": true}], "zmieniono_dnia": null})");
    support::replaceFile(orve_boot::sciezka_logu().string() + ".1", "yesterday");
    const auto printed = host::test::run("ORVE_RAPORT\n");
    const auto entry = *std::filesystem::directory_iterator(home.path() / "Pulpit");
    EXPECT_NE(printed.find(entry.path()), printed.npos);

    const auto bytes = support::readFile(entry.path()), text = support::replaceAll(bytes, "\r\n", "\n");
    for (const std::string_view part : {"\nWersja ORVE   : 1.0.0\n", "\n  PRODUCT    Orve\n", " pywin32=BRAK\n",
                                        "\n  serwery    [{'czynny': True}]\n  wersja     1.2\n"
                                        "  wms        {'proby': 2, 'url': 'https://maps.example/'}\n"
                                        "  zmieniono_dnia None\n  Źródło     płyta\n\n=",
                                        "install-log-b.txt\nPobrano\nhttps://maps.example/a\n\n\n=",
                                        " ORVE_RAPORT: OSError: ", "orve.log.1\nyesterday\n", "\"ORVE_RAPORT\": 2\n"})
        EXPECT_NE(text.find(part), text.npos) << part << "\n" << text;
    EXPECT_EQ(text.find_first_of('\r'), text.npos);
    EXPECT_EQ(support::replaceAll(text, "\n", "\r\n"), bytes);
    ::unsetenv("LOCALAPPDATA");
}

TEST_F(Report, IsWrittenWhereTheInstallationCannotBeReached) {
    orve_report_impl_load();
    const auto loop = home.path() / "loop";
    create_symlink(loop, loop);
    ::setenv("ORVE_HOME", loop.c_str(), 1);
    const auto printed = host::test::run("ORVE_RAPORT\n");
    EXPECT_NE(printed.find("Zapisano raport"), printed.npos) << printed;
}

TEST_F(Report, ShowsTheEndOfALongLog) {
    const auto file = home.path() / "a.log";
    EXPECT_FALSE(tail(file));
    EXPECT_FALSE(tail(home.path()));
    support::replaceFile(file, "");
    EXPECT_EQ(tail(file), "");
    support::replaceFile(file, std::string(600, 'x') + "ą" + std::string(1023, 'y'));
    EXPECT_EQ(tail(file, 1024), "...(przyciete, pokazane ostatnie 1 KB z 1 KB)...\n\uFFFD" + std::string(1023, 'y'));
    EXPECT_EQ(tail(file, 1625)->size(), 1625);
}

}  // namespace
}  // namespace orve_report_impl
