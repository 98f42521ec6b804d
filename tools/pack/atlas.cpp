// SVG pictures to textures. All pictures of a folder are put on one sheet, which is drawn in one go: starting the
// drawing program takes longer than drawing a picture.
//
// A picture's own width and height are its size in design units; data-border="left bottom right top" on its outermost
// element says what a stretched one keeps as it is.
#include <algorithm>
#include <cmath>
#include <map>

#include "engine/files.h"
#include "engine/numbers.h"
#include "engine/picture.h"
#include "tools/pack/packer.h"

namespace pack {
namespace {

using engine::XmlElement;

constexpr float kScale = 1.5f;  // pixels a design unit
constexpr int kGap = 2;         // pixels around each picture
// Holds for a page's width and height. ReadDrawing refuses a picture that would not fit with its
// gaps, about 1362 units a side at this scale, and Arrange relies on that: it has no way to place
// a larger one.
constexpr int kLargest = 2048;

struct Drawing {
  XmlElement svg;
  std::string name, border;
  float width = 0, height = 0;  // pixels
  int x = 0, y = 0;
  size_t page = 0;
};

// Names inside a picture get its number in front, since all share one sheet.
void MakeNamesUnique(XmlElement& element, const std::string& prefix) {
  // With the prefix "p3-", the id "a" becomes "p3-a", a reference "#a" becomes "#p3-a" and url(#a)
  // becomes url(#p3-a). Names and references have to change together, or a shape would lose its
  // gradient.
  for (engine::XmlAttribute& attribute : element.attributes) {
    std::string& value = attribute.value;
    if (attribute.name == "id") value = prefix + value;
    if ((attribute.name == "href" || attribute.name == "xlink:href") && value.starts_with("#")) {
      value.insert(1, prefix);
    }
    // Going on by 5 passes the "url(#" just handled; without it the search would find the same one
    // again and never end.
    for (size_t at = 0; (at = value.find("url(#", at)) != value.npos; at += 5) value.insert(at + 5, prefix);
  }
  // ReadDrawing drops a picture's xmlns attributes and Draw declares only the plain and the xlink
  // one, so other prefixes would be undeclared on the sheet.
  std::erase_if(element.attributes, [](auto& attribute) {
    return attribute.name.find(':') != std::string::npos && attribute.name != "xlink:href";
  });
  std::erase_if(element.children, [](auto& child) { return child.name.find(':') != std::string::npos; });
  for (XmlElement& child : element.children) MakeNamesUnique(child, prefix);
}

bool ReadDrawing(Job& job, size_t source, Drawing& drawing) {
  auto svg = job.ReadXml(source);
  if (!svg) return false;
  auto fail = [&](int line, const char* text) { return job.Fail(line, text, source), false; };
  float width = engine::ParseNumber(svg->Get("width"), 0.f), height = engine::ParseNumber(svg->Get("height"), 0.f);
  if (svg->name != "svg" || width <= 0 || height <= 0) {
    return fail(svg->line, "a picture is an <svg> with a width and a height in plain numbers");
  }
  if (std::max(width, height) * kScale + 2 * kGap > kLargest) return fail(svg->line, "this picture is too large");
  // Rules in a style element apply to the whole document, so those of one picture would reach its
  // neighbours.
  for (const XmlElement& child : svg->children) {
    if (child.name == "style") return fail(child.line, "pictures share a sheet: say styles in attributes");
  }
  const std::string& path = job.sources[source];
  // "ui/star.svg" gives "star". Without a slash npos + 1 wraps to 0, so "star.svg" gives the same.
  drawing.name = path.substr(path.rfind('/') + 1, path.rfind('.') - path.rfind('/') - 1);
  drawing.border = svg->Get("data-border", "0 0 0 0");
  if (std::count(drawing.border.begin(), drawing.border.end(), ' ') != 3) {
    return fail(svg->line, "data-border needs four numbers: left bottom right top");
  }
  drawing.width = width * kScale;
  drawing.height = height * kScale;

  // The viewBox stays in design units while width and height are set to pixels below; the
  // difference between them is what scales the picture.
  std::string box = svg->Get("viewBox", "0 0 " + engine::ToText(width) + " " + engine::ToText(height));
  std::erase_if(svg->attributes, [](auto& attribute) {
    return attribute.name.starts_with("xmlns") || attribute.name.starts_with("data-") || attribute.name == "version";
  });
  MakeNamesUnique(*svg, "p" + std::to_string(source) + "-");
  svg->Set("viewBox", box);
  svg->Set("width", engine::ToText(drawing.width));
  svg->Set("height", engine::ToText(drawing.height));
  drawing.svg = std::move(*svg);
  return true;
}

struct Page {
  int width = 0, height = 0;
};

// Rows of pictures of like height, highest first.
std::vector<Page> Arrange(std::vector<Drawing>& drawings) {
  std::vector<Drawing*> order;
  float area = 0, widest = 0;
  for (Drawing& drawing : drawings) {
    order.push_back(&drawing);
    area += (drawing.width + 2 * kGap) * (drawing.height + 2 * kGap);
    widest = std::max(widest, drawing.width + 2 * kGap);
  }
  std::stable_sort(order.begin(), order.end(), [](Drawing* a, Drawing* b) { return a->height > b->height; });
  // Doubles until the widest picture fits and a square of this side holds the area with a tenth to
  // spare: an area of 10000 asks for 11000, so 64 (4096) is too small and 128 (16384) is taken.
  // Each page gets this width.
  int width = 64;
  while (width < kLargest && (float(width) < widest || float(width) * float(width) < area * 1.1f)) width *= 2;

  std::vector<Page> pages(1);
  int x = 0, y = 0, row = 0;
  for (Drawing* drawing : order) {
    int w = int(std::ceil(drawing->width)) + 2 * kGap, h = int(std::ceil(drawing->height)) + 2 * kGap;
    if (x + w > width) {
      x = 0;
      y += row;
      row = 0;
    }
    // Heights only fall, so a later picture of a row is never higher than the row. A page can
    // therefore overflow only where a row starts.
    if (y + h > kLargest) {
      pages.emplace_back();
      x = y = row = 0;
    }
    row = std::max(row, h);
    drawing->x = x + kGap;
    drawing->y = y + kGap;
    drawing->page = pages.size() - 1;
    x += w;
    // The height is rounded up to a multiple of 4, such as 61 to 64. kLargest is such a multiple,
    // so the limit still holds.
    pages.back() = {width, (y + row + 3) / 4 * 4};
  }
  return pages;
}

// The sheet as a PNG; empty when the drawing program refused it.
std::string Draw(Job& job, XmlElement sheet, int width, int height) {
  sheet.name = "svg";
  sheet.Set("xmlns", "http://www.w3.org/2000/svg");
  sheet.Set("xmlns:xlink", "http://www.w3.org/1999/xlink");
  sheet.Set("width", std::to_string(width));
  sheet.Set("height", std::to_string(height));
  // The pages of a job use the same two names in turn, so both files are deleted before a fault is
  // thrown or the next page is drawn.
  std::string svg = job.scratch + ".svg", png = job.scratch + ".png", bytes;
  if (engine::WriteFile(svg, WriteXml(sheet))) throw std::runtime_error("cannot write " + svg);
  std::string fault = RunTool(job, "rsvg-convert -o " + Quoted(png) + " " + Quoted(svg));
  if (fault.empty() && engine::ReadFile(png, bytes)) fault = "nothing was drawn";
  (void)engine::DeleteFile(svg);
  (void)engine::DeleteFile(png);
  if (!fault.empty()) throw std::runtime_error(fault);
  return bytes;
}

// The colours of a palette that a file names, in all pictures of the job that are not of its own folder.
void Recolour(Job& job, size_t like) {
  // Takes what follows the first blank. Without a blank npos + 1 wraps to 0, and the whole text is
  // the name.
  std::string name = job.texts[like].substr(std::min(job.texts[like].find(' ') + 1, job.texts[like].size()));
  name.erase(name.find_last_not_of("\r\n ") + 1);
  auto palettes = job.ReadXml(like + 1);
  std::map<std::string, std::string> colours;
  for (const XmlElement& one : palettes ? palettes->children : std::vector<XmlElement>()) {
    const XmlElement* list = one.name == "palette" && one.Get("name") == name ? one.Child("colours") : nullptr;
    if (!list) continue;
    for (const XmlElement& colour : list->children) colours[colour.Get("of")] = colour.Get("is");
  }
  if (colours.empty()) return job.Fail(1, "there is no palette \"" + name + "\" in materials/ground.xml", like);
  std::string folder = job.sources[like].substr(0, job.sources[like].rfind('/') + 1);
  constexpr size_t kLength = 7;  // "#3a2b3f"
  for (size_t i = 0; i < like; ++i) {
    std::string& text = job.texts[i];
    // The search goes on behind the '#', so a colour just put in is not looked up again and a
    // palette can swap two colours. The text has to match exactly, upper and lower case included.
    for (size_t at = 0; !job.sources[i].starts_with(folder) && (at = text.find('#', at)) != text.npos; ++at) {
      auto found = colours.find(text.substr(at, kLength));
      if (found != colours.end()) text.replace(at, kLength, found->second);
    }
  }
}

}  // namespace

void PackAtlas(Job& job) {
  size_t pictures = job.sources.size();
  // With five sources, like.txt stands at 3 and the palettes at 4; pictures becomes 3, which is
  // both the number of pictures and the place of like.txt.
  if (pictures > 1 && job.sources[pictures - 2].ends_with("/like.txt")) Recolour(job, pictures -= 2);
  std::vector<Drawing> drawings;
  for (size_t i = 0; i < pictures; ++i) {
    Drawing drawing;
    if (ReadDrawing(job, i, drawing)) drawings.push_back(std::move(drawing));
  }
  // Stops only after each picture had its turn, so one run tells the mistakes of them all. Below,
  // drawings[i] is taken to come from job.sources[i], which holds as long as no picture was left
  // out.
  if (!job.faults.empty()) return;

  std::string path = AssetPath(job.name);
  std::vector<Page> pages = Arrange(drawings);
  std::vector<XmlElement> sheets(pages.size());
  XmlElement atlas;
  atlas.name = "atlas";
  atlas.Set("scale", engine::ToText(kScale));
  XmlElement& sprites = atlas.Add("sprites");
  auto texture = [&](size_t page) { return page ? path + "+" + std::to_string(page) : path; };
  for (size_t i = 0; i < drawings.size(); ++i) {
    Drawing& drawing = drawings[i];
    drawing.svg.Set("x", std::to_string(drawing.x));
    drawing.svg.Set("y", std::to_string(drawing.y));
    sheets[drawing.page].children.push_back(std::move(drawing.svg));
    XmlElement& sprite = sprites.Add("sprite");
    sprite.Set("name", drawing.name);
    sprite.Set("texture", texture(drawing.page));
    sprite.Set("place", std::to_string(drawing.x) + " " + std::to_string(drawing.y) + " " +
                            engine::ToText(drawing.width) + " " + engine::ToText(drawing.height));
    sprite.Set("border", drawing.border);
    job.made.push_back({path + "/" + drawing.name, "sprite", "", 1, job.sources[i]});
  }
  job.made.push_back({path, "atlas", WriteXml(atlas), 1, {}});
  for (size_t i = 0; i < pages.size(); ++i) {
    std::string png = Draw(job, std::move(sheets[i]), pages[i].width, pages[i].height);
    engine::Picture picture = engine::FromPng(png);
    std::ranges::transform(picture.pixels, picture.pixels.begin(), engine::Multiplied);
    job.made.push_back({texture(i), "runs", engine::ToRuns(picture), 1, {}});
  }
}

void PackPicture(Job& job) {
  Drawing drawing;
  if (!ReadDrawing(job, 0, drawing)) return;
  XmlElement sheet;
  // A tile has whole pixels: 33 units are 49.5 pixels and give 50. It needs no gap, since the
  // picture has the sheet to itself.
  int width = int(std::lround(drawing.width)), height = int(std::lround(drawing.height));
  sheet.children.push_back(std::move(drawing.svg));
  job.made.push_back({AssetPath(job.sources[0]), "tile", Draw(job, std::move(sheet), width, height), 1, {}});
}

}  // namespace pack
