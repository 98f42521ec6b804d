// A piece of a text file of content: its name, its own text, and what it holds. Attributes and elements both become
// members, so that whoever reads a value need not know which form the author chose.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Node {
  std::string name;
  std::string text;
  int line = 0;
  bool element = false;  // else an attribute
  std::vector<Node> members;

  const Node* Find(std::string_view member) const {
    for (const Node& node : members) {
      if (node.name == member) return &node;
    }
    return nullptr;
  }
  std::string_view Text(std::string_view member, std::string_view otherwise = {}) const {
    const Node* found = Find(member);
    return found ? std::string_view(found->text) : otherwise;
  }
};

// The root element of an XML text, whose first line stands at `firstLine` of its file. When it cannot be read: no name,
// the line of the fault, and what is wrong.
Node ParseNode(std::string_view xml, std::string* fault, int firstLine = 1);

}  // namespace engine
