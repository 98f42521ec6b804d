/*
 * Turns a parsed XML tree into Nodes, moving names and attribute values out of it. Attributes go
 * ahead of child elements, so Find returns the attribute when both share a name.
 */
#include "engine/node.h"

#include "engine/parts.h"
#include "engine/xml.h"

namespace engine {
namespace {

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
