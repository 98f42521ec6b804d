#include "engine/node.h"

#include "engine/xml.h"

namespace engine {
namespace {

std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\n\r";
  size_t first = text.find_first_not_of(kBlanks);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

Node FromElement(XmlElement& element, int before) {
  Node node{std::move(element.name), std::string(Trimmed(element.text)), element.line + before, true, {}};
  node.members.reserve(element.attributes.size() + element.children.size());
  for (XmlAttribute& attribute : element.attributes) {
    node.members.push_back({std::move(attribute.name), std::move(attribute.value), attribute.line + before, false, {}});
  }
  for (XmlElement& child : element.children) node.members.push_back(FromElement(child, before));
  return node;
}

}  // namespace

Node ParseNode(std::string_view xml, std::string* fault, int firstLine) {
  Node none;
  if (auto root = ParseXml(xml, fault, &none.line)) return FromElement(*root, firstLine - 1);
  none.line += firstLine - 1;
  return none;
}

}  // namespace engine
