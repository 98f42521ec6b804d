/*
 * Checks the reader and the writer of XML: line numbers, entities and the text of elements, a
 * round trip of awkward strings, and the errors for broken input. Line numbers count from 1, and
 * an error begins with its line, so the last test compares only beginnings.
 */
#include "engine/xml.h"

namespace engine {
namespace {

TEST(Xml, GivesElementsAndAttributesTheirLines) {
  auto map = ParseXml(R"(<?xml version="1.0"?>
<!-- a room -->
<map width="11"
     height="&lt;7&gt;">
  <layer name="a">
    <data>
1,2,
3,4
</data>
  </layer><layer
    name="b"/>
</map>)");
  ASSERT_TRUE(map);
  EXPECT_EQ(map->line, 3);
  EXPECT_EQ(map->Find("width")->line, 3);
  EXPECT_EQ(map->Find("height")->line, 4);
  EXPECT_EQ(map->Get("height"), "<7>");
  EXPECT_EQ(map->Get("depth", "none"), "none");
  ASSERT_EQ(map->children.size(), 2u);
  EXPECT_EQ(map->children[0].Child("data")->text, "\n1,2,\n3,4\n");
  EXPECT_EQ(map->children[1].line, 10);
  EXPECT_EQ(map->children[1].Find("name")->line, 11);
}

TEST(Xml, TextsComeBackAsTheyWere) {
  XmlElement root;
  root.name = "settings";
  // Empty, blank, line ends, markup, a control character and UTF-8: each must survive both as an
  // attribute and as text.
  const std::string texts[] = {"", " ", "  two\r\n\tlines ", "<&\"'>]]>", "\x01", "\xe4\xbd\xa0\xe5\xa5\xbd"};
  for (const std::string& text : texts) {
    XmlElement& entry = root.Add("entry");
    entry.Set("name", text);
    entry.text = text;
  }
  auto back = ParseXml(WriteXml(root));
  ASSERT_TRUE(back);
  ASSERT_EQ(back->children.size(), std::size(texts));
  for (size_t i = 0; i < std::size(texts); ++i) {
    EXPECT_EQ(back->children[i].Get("name"), texts[i]);
    EXPECT_EQ(back->children[i].text, texts[i]);
  }
}

TEST(Xml, BrokenTextGivesOneErrorWithItsLine) {
  std::string deep;
  // A reader that calls itself for each level without a limit would run out of stack here.
  for (int i = 0; i < 100000; ++i) deep += "<a>";
  for (int i = 0; i < 100000; ++i) deep += "</a>";
  struct {
    std::string text, line;
  } cases[] = {
      {"", "line 1: "},
      {"just text", "line 1: "},
      {"<a>\n<b>\n</a>", "line 3: "},
      {"<a>\n<b x='1' y=2/></a>", "line 2: "},
      {"<a>\n<b x='1'\n x='2'/></a>", "line 3: 'x' is given twice"},
      {"<a/>\n<b/>", "line 2: a second outermost element"},
      {deep, "line 1: nested too deeply"},
  };
  for (auto& [text, line] : cases) {
    std::string error;
    EXPECT_FALSE(ParseXml(text, &error)) << text.substr(0, 20);
    EXPECT_TRUE(error.starts_with(line)) << error;
  }
}

}  // namespace
}  // namespace engine
