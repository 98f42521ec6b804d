/*
 * Reads XML into plain elements and writes them back. Reader copies the text, notes its line ends,
 * lets pugixml parse the copy in place and then turns the library's tree into XmlElement values;
 * since names stay where they stood in the copy, a pointer to a name gives its line and offset.
 * The first failure ends the reading and comes out as a line and a problem. Writing goes the other
 * way, with a recursion that indents and escapes.
 */
#include "engine/xml.h"

#include <algorithm>
#include <pugixml.hpp>

namespace engine {
namespace {

constexpr size_t kLongestText = 64 << 20;
constexpr int kDeepest = 200;
constexpr size_t kMostAttributes = 1000;

// Turns the library's tree into ours.
class Reader {
 public:
  explicit Reader(std::string_view text) : buffer_(text) {
    // The line ends have to be noted before parsing, which overwrites the buffer.
    for (size_t i = 0; i < buffer_.size(); ++i) {
      if (buffer_[i] == '\n') lineEnds_.push_back(i);
    }
  }

  std::optional<XmlElement> Read(std::string* error, int* errorLine) {
    XmlElement root;
    if (Parse(root)) return root;
    if (errorLine) *errorLine = errorLine_;
    if (error) *error = (errorLine ? "" : "line " + std::to_string(errorLine_) + ": ") + problem_;
    return std::nullopt;
  }

 private:
  bool Parse(XmlElement& root) {
    if (buffer_.size() > kLongestText) return Fail(1, "the text is too long");
    pugi::xml_document document;
    // A single blank is a text too, where an element holds nothing else.
    auto result = document.load_buffer_inplace(buffer_.data(), buffer_.size(),
                                               pugi::parse_default | pugi::parse_ws_pcdata_single, pugi::encoding_utf8);
    if (!result) return Fail(LineAt(size_t(result.offset)), result.description());
    pugi::xml_node first = document.document_element();
    // The library accepts several outermost elements, XML only one.
    for (auto node = first.next_sibling(); node; node = node.next_sibling()) {
      if (node.type() == pugi::node_element) return Fail(LineOf(node.name()), "a second outermost element");
    }
    return Copy(first, root, 1);
  }

  bool Copy(pugi::xml_node from, XmlElement& to, int depth) {
    to.name = from.name();
    to.line = LineOf(from.name());
    // The "<" stands right before the name. With "<a>" on the first line and " <b/>" on the
    // second, the name b is at 6, so the offset is 5.
    to.offset = size_t(from.name() - buffer_.data()) - 1;
    // Tested before the children are visited, so the recursion ends at level 201, the outermost
    // element being 1.
    if (depth > kDeepest) return Fail(to.line, "nested too deeply");
    for (auto attribute : from.attributes()) {
      int line = LineOf(attribute.name());
      // The library does not look for doubles itself. The search goes through the whole list,
      // which the limit below keeps short.
      if (to.Find(attribute.name())) return Fail(line, std::string("'") + attribute.name() + "' is given twice");
      if (to.attributes.size() == kMostAttributes) return Fail(line, "too many attributes");
      to.attributes.push_back({attribute.name(), attribute.value(), line});
    }
    for (auto node : from.children()) {
      if (node.type() == pugi::node_element) {
        // The reference into children holds, because no sibling is added until the call returns.
        if (!Copy(node, to.children.emplace_back(), depth + 1)) return false;
      } else if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) {
        // Pieces are joined without their places: "a<b/>c" gives "ac".
        to.text += node.value();
      }
    }
    return true;
  }

  // Names stay where they were read: the library parses in place.
  int LineOf(const char* name) const { return LineAt(size_t(name - buffer_.data())); }
  int LineAt(size_t offset) const {
    // Counts the line ends before the offset; a line end itself belongs to the line it closes.
    return int(std::lower_bound(lineEnds_.begin(), lineEnds_.end(), offset) - lineEnds_.begin()) + 1;
  }
  bool Fail(int line, std::string problem) {
    errorLine_ = line;
    problem_ = std::move(problem);
    return false;
  }

  std::string buffer_;
  std::vector<size_t> lineEnds_;
  int errorLine_ = 0;
  std::string problem_;
};

void Escape(std::string_view text, bool attribute, std::string& out) {
  for (char c : text) {
    switch (c) {
      case '&':
        out += "&amp;";
        break;
      case '<':
        out += "&lt;";
        break;
      case '>':
        out += "&gt;";
        break;
      case '"':
        out += attribute ? "&quot;" : "\"";
        break;
      default:
        // Readers turn plain line ends and tabs of attributes into blanks, and "\r" into "\n" everywhere.
        if ((unsigned char)(c) < ' ' && (attribute || (c != '\n' && c != '\t'))) {
          // A line end in an attribute becomes "&#10;". The cast in the test keeps UTF-8 bytes
          // above 127 from being negative and passing for control characters.
          out += "&#" + std::to_string(int(c)) + ";";
        } else {
          out += c;
        }
    }
  }
}

void Write(const XmlElement& element, size_t depth, std::string& out) {
  // Names are not escaped, so they have to be valid XML names already.
  out.append(depth * 2, ' ').append("<").append(element.name);
  for (const XmlAttribute& attribute : element.attributes) {
    out.append(" ").append(attribute.name).append("=\"");
    Escape(attribute.value, true, out);
    out += '"';
  }
  if (element.text.empty() && element.children.empty()) {
    out += "/>\n";
    return;
  }
  out += '>';
  Escape(element.text, false, out);
  // Where an element has no text of its own, this indentation is not read back as text: blanks
  // alone are kept only where there is nothing else inside.
  if (!element.children.empty()) {
    out += '\n';
    for (const XmlElement& child : element.children) Write(child, depth + 1, out);
    out.append(depth * 2, ' ');
  }
  out.append("</").append(element.name).append(">\n");
}

}  // namespace

const XmlAttribute* XmlElement::Find(std::string_view attribute) const {
  for (const XmlAttribute& one : attributes) {
    if (one.name == attribute) return &one;
  }
  return nullptr;
}

std::string XmlElement::Get(std::string_view attribute, std::string_view fallback) const {
  const XmlAttribute* found = Find(attribute);
  // The fallback is for a missing attribute; one that is given but empty comes back empty.
  return found ? found->value : std::string(fallback);
}

const XmlElement* XmlElement::Child(std::string_view childName) const {
  for (const XmlElement& child : children) {
    if (child.name == childName) return &child;
  }
  return nullptr;
}

void XmlElement::Set(std::string_view attribute, std::string_view value) {
  if (auto* found = const_cast<XmlAttribute*>(Find(attribute))) {
    found->value = value;
  } else {
    attributes.push_back({std::string(attribute), std::string(value)});
  }
}

XmlElement& XmlElement::Add(std::string_view child) {
  XmlElement& added = children.emplace_back();
  added.name = child;
  return added;
}

std::optional<XmlElement> ParseXml(std::string_view text, std::string* error, int* errorLine) {
  return Reader(text).Read(error, errorLine);
}

std::string WriteXml(const XmlElement& root) {
  std::string out = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n";
  Write(root, 0, out);
  return out;
}

}  // namespace engine
