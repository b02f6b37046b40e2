/*
 * Checks the escaping of query parts, the parsing of absolute addresses into their parts and back
 * into normal text, and the ASCII form of domain names. Url::Parse gives nothing for relative or
 * malformed addresses, so the tests check its result before using it.
 */
#include "engine/base/url.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(UrlTest, EscapesPartsOfAQuery)
{
    EXPECT_EQ(EscapeUrlPart("a b+c&é~"), "a%20b%2Bc%26%C3%A9~");
    // A plus stays a plus, and a percent sign without two hex digits after it is left as it
    // stands.
    EXPECT_EQ(UnescapeUrlPart("a%20b+%C3%A9%zz%2"), "a b+é%zz%2");
}

TEST(UrlTest, ReadsAbsoluteAddresses)
{
    // Scheme and host become lower case, while the path keeps its case. An escape already there,
    // %41, is neither decoded nor escaped a second time.
    auto url = Url::Parse(" HTTPS://me:pw@Example.COM:8443/a b/%41?q=ü x#top ");
    ASSERT_TRUE(url);
    EXPECT_EQ(url->userInfo, "me:pw");
    EXPECT_EQ(url->host, "example.com");
    EXPECT_EQ(url->port, 8443);
    EXPECT_EQ(url->PathAndQuery(), "/a%20b/%41?q=%C3%BC%20x");
    EXPECT_EQ(url->ToText(), "https://me:pw@example.com:8443/a%20b/%41?q=%C3%BC%20x#top");

    for (auto [text, written] : {std::pair("http://h:80", "http://h/"),
                                 {"http://h?x", "http://h/?x"},
                                 {"http://[::1]:90/", "http://[::1]:90/"},
                                 {"mailto:a@b.c?subject=x y", "mailto:a@b.c?subject=x%20y"},
                                 {"https://bücher.example/", "https://xn--bcher-kva.example/"},
                                 {"file:///a", "file:///a"}}) {
        auto parsed = Url::Parse(text);
        ASSERT_TRUE(parsed) << text;
        EXPECT_EQ(parsed->ToText(), written);
    }
    for (auto text : {"", "a/b", "//host/x", ":x", "http:", "http://", "http:///x", "http://a b/", "http://h:99999/",
                      "http://h:1x/", "1a://h/", "http://[::1/"})
        EXPECT_FALSE(Url::Parse(text)) << text;
}

TEST(UrlTest, DomainNamesInAscii)
{
    // The u and its combining mark are joined to ü first, so both spellings give the same ASCII
    // name.
    EXPECT_EQ(DomainToAscii("Bu\u0308cher.Example"), "xn--bcher-kva.example");
    std::string reason;
    for (std::string domain : {"", "a..b", "\u0301a.example"}) {
        // Cleared each time, so that a reason from the round before cannot satisfy the check.
        reason.clear();
        EXPECT_FALSE(DomainToAscii(domain, &reason)) << domain;
        EXPECT_NE(reason, "") << domain;
    }
    // A label may have at most 63 characters.
    EXPECT_FALSE(DomainToAscii(std::string(64, 'a') + ".example"));
}

} // namespace
