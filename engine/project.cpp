#include "engine/project.h"

#include <algorithm>

#include "engine/node.h"

namespace engine {
namespace {

int IndexOf(const std::vector<std::string>& list, std::string_view name) {
  auto found = std::find(list.begin(), list.end(), name);
  return found == list.end() ? -1 : int(found - list.begin());
}

template <class F>
void ForEachWord(std::string_view text, F&& call) {
  while (!text.empty()) {
    size_t end = std::min(text.find(' '), text.size());
    if (end) call(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}

}  // namespace

int Project::Layer(std::string_view name) const { return IndexOf(layers, name); }
int Project::SortingLayer(std::string_view name) const { return IndexOf(sortingLayers, name); }

std::string_view Project::LayerName(int layer) const {
  return layer >= 0 && size_t(layer) < layers.size() ? std::string_view(layers[size_t(layer)]) : std::string_view();
}

uint32_t Project::Mask(std::string_view names) const {
  uint32_t mask = 0;
  ForEachWord(names, [&](std::string_view name) {
    int layer = Layer(name);
    if (layer >= 0) mask |= 1u << layer;
  });
  return mask;
}

std::string Project::Read(std::string_view xml) {
  std::string faults, problem;
  Node root = ParseNode(xml, &problem);
  auto fault = [&](const Node& at, const std::string& text) { faults += std::to_string(at.line) + ": " + text + "\n"; };
  auto names = [&](const Node& list, std::vector<std::string>& into) {
    for (const Node& layer : list.members) {
      std::string name(layer.Text("name"));
      if (name.empty() || IndexOf(into, name) >= 0) fault(layer, "a layer needs a name of its own");
      into.push_back(name);
    }
  };
  auto mask = [&](const Node& pair, std::string_view member) {
    ForEachWord(pair.Text(member), [&](std::string_view name) {
      if (Layer(name) < 0) fault(pair, "no layer \"" + std::string(name) + "\"");
    });
    return Mask(pair.Text(member));
  };

  if (root.name.empty()) fault(root, problem);
  startScene = root.Text("start");
  layers.clear();
  sortingLayers.clear();
  contacts = pushedBy = {};
  if (const Node* list = root.Find("layers")) names(*list, layers);
  if (layers.size() > kLayers) {
    fault(root, "more than 32 layers");
    layers.resize(kLayers);
  }
  if (const Node* list = root.Find("sorting")) names(*list, sortingLayers);
  const Node* pairs = root.Find("contacts");
  for (const Node& pair : pairs ? pairs->members : std::vector<Node>()) {
    uint32_t first = mask(pair, "between"), second = mask(pair, "and");
    bool pushes = pair.Text("pushes") == "true";
    for (int layer = 0; layer < kLayers; ++layer) {
      uint32_t bit = 1u << layer;
      if (first & bit) contacts[size_t(layer)] |= second;
      if (second & bit) contacts[size_t(layer)] |= first;
      if (pushes && first & bit) pushedBy[size_t(layer)] |= second;
    }
  }
  return faults;
}

}  // namespace engine
