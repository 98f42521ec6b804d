// XML: elements as plain values, to read with their lines or to build and write.
//
//   std::string error;
//   if (auto map = ParseXml(text, &error)) {
//     for (const XmlElement& layer : map->children) ...
//   }
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct XmlAttribute {
  std::string name, value;
  int line = 0;
};

struct XmlElement {
  std::string name;
  std::string text;   // all text directly inside, with "\n" for every line end
  int line = 0;       // in the text it was read from, from 1 on
  size_t offset = 0;  // of its "<" in that text
  std::vector<XmlAttribute> attributes;
  std::vector<XmlElement> children;

  const XmlAttribute* Find(std::string_view attribute) const;  // none when it is not given
  std::string Get(std::string_view attribute, std::string_view fallback = {}) const;
  const XmlElement* Child(std::string_view name) const;  // the first of this name, or none

  void Set(std::string_view attribute, std::string_view value);
  XmlElement& Add(std::string_view child);  // good until the next one is added
};

// The outermost element. None when the text is not well formed, is nested deeper than 200 levels or is longer than
// 64 MiB; the error then names the line, unless the line is asked for by itself.
std::optional<XmlElement> ParseXml(std::string_view text, std::string* error = nullptr, int* errorLine = nullptr);
// Indented; an element with text and no children stays on one line, and the text comes back as it was.
std::string WriteXml(const XmlElement& root);

}  // namespace engine
