// The campaigns of the explore page: what a player could not be given, or could not see, fails here and not in the
// game.
#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/files.h"
#include "engine/numbers.h"
#include "tables/csv.h"
#include "tables/equipment.h"
#include "tables/heroes.h"
#include "tools/pack/packer.h"

namespace pack {
namespace {

using engine::XmlElement;

// The time of the packer's build goes into this job's stamp, so a check that is changed here runs
// again even when no source has changed.
constexpr Recipe kCampaigns{"campaigns", 1, PackCampaigns, Recipe::FollowsCode};

// An Image of "ui/coin" becomes "art/ui/coin.svg", relative to the content folder. ListPictures
// and CheckEntry both build the name here, so that what is looked up is spelled like what was
// added to the sources.
std::string PictureOf(const XmlElement& entry) { return "art/" + entry.Get("Image") + ".svg"; }

class Campaigns {
 public:
  // The formulas are read first because ReadCsv takes them for both tables. A table that is not
  // among the job's sources gets no rows.
  explicit Campaigns(Job& job) : job_(job) {
    TableTool::Formulas formulas;
    if (auto* curves = Source("tables/curves.txt")) (void)formulas.Read(*curves);  // the tables' own job complains
    auto read = [&](const char* name, auto& table) {
      if (auto* csv = Source(name)) (void)TableTool::ReadCsv({{name, *csv}}, &formulas, table);
      table.ArrangeBeans();
    };
    read("tables/Equip_equip.csv", things_);
    read("tables/Hero_hero.csv", heroes_);
  }

  // The four lists must be there, but may be empty, except for the two prizes of the download. A
  // list of another name is not refused: its children are checked as prizes.
  void Check(const XmlElement& campaigns) {
    for (const char* list : {"LoginRewards", "DownloadRewards", "ChanllengeRewards", "ExchangeItems"}) {
      if (!campaigns.Child(list)) job_.Fail(campaigns.line, std::string("<") + list + "> is missing");
    }
    for (const XmlElement& list : campaigns.children) {
      if (list.name == "DownloadRewards" && list.children.size() != 2) {
        job_.Fail(list.line, "the download has two prizes: the first counts as received, the second is taken");
      }
      if (list.name == "ExchangeItems") {
        for (const XmlElement& offer : list.children) CheckOffer(offer);
        continue;
      }
      for (const XmlElement& prize : list.children) {
        CheckEntry(prize, false);
        if (list.name == "ChanllengeRewards") CheckRoom(prize);
      }
    }
  }

 private:
  // The texts stand in the order of the sources, so the place of a name is also that of its text.
  // AddCampaigns lists a file beside the campaigns only if it exists, so null means that there was
  // none.
  const std::string* Source(std::string_view name) const {
    auto found = std::find(job_.sources.begin(), job_.sources.end(), name);
    return found == job_.sources.end() ? nullptr : &job_.texts[size_t(found - job_.sources.begin())];
  }

  void CheckOffer(const XmlElement& offer) {
    // An offer without the attribute counts as 1; text that is no number becomes 0 and fails.
    if (engine::ParseNumber(offer.Get("ExchangeCount", "1"), 0) < 1)
      job_.Fail(offer.line, "nobody can take this offer");
    for (const char* name : {"item1", "item2", "item3"}) {
      if (const XmlElement* item = offer.Child(name)) {
        CheckEntry(*item, item->name != "item3");
      } else {
        job_.Fail(offer.line, "an offer has two costs, <item1> and <item2>, and brings <item3>");
      }
    }
  }

  // Goes on after a fault, so that one run shows all that is wrong with an entry: a hero as item1
  // with a Count of 0 and no Image brings at least three faults.
  void CheckEntry(const XmlElement& entry, bool cost) {
    const std::string type = entry.Get("Type"), image = entry.Get("Image");
    const int id = engine::ParseNumber(entry.Get("Id"), 0), count = engine::ParseNumber(entry.Get("Count", "1"), 0);
    auto fail = [&](const std::string& text) { job_.Fail(entry.line, text); };
    if (type == "EnergyStone") {
      fail("EnergyStone gives nothing: take Equip with the Id 30105");
    } else if (type == "Equip") {
      if (!things_.GetBeanById(id)) fail("there is no thing " + entry.Get("Id", "without an Id"));
    } else if (type == "Role") {
      if (!heroes_.GetBeanById(id)) fail("there is no hero " + entry.Get("Id", "without an Id"));
      if (cost) fail("nobody pays with a hero");
    } else if (type != "Coin" && type != "Gem" && type != "Key") {
      fail("the Type is Coin, Gem, Key, Equip or Role, not \"" + type + "\"");
    }
    if (count < 1) fail("the Count is a number from 1 on");
    if (image.empty()) fail("it needs its picture, as Image=\"ui/coin\"");
    if (!image.empty() && !Source(PictureOf(entry))) fail("there is no picture " + PictureOf(entry));
  }

  // "2,10" is split into chapter 2 and room 10. Without a comma the whole text is the chapter and
  // the level stays 0, which fails.
  void CheckRoom(const XmlElement& prize) {
    const std::string room = prize.Get("Params");
    const size_t comma = std::min(room.find(','), room.size());
    const int chapter = engine::ParseNumber(std::string_view(room).substr(0, comma), 0),
              level = comma < room.size() ? engine::ParseNumber(std::string_view(room).substr(comma + 1), 0) : 0;
    if (chapter < 1 || level < 1) {
      job_.Fail(prize.line, "Params are a chapter and a room, as \"2,10\"");
    } else if (!rooms_.insert({chapter, level}).second) {
      job_.Fail(prize.line, "room " + room + " has a prize already: only one of them could be taken");
    }
  }

  Job& job_;
  TableTool::Equip_equipModel things_;
  TableTool::LocalModel<TableTool::Hero_hero> heroes_;
  // One Campaigns object checks all campaigns elements of a file, so a room that has a prize in
  // two of them is found too.
  std::set<std::pair<int, int>> rooms_;
};

// Goes down through all levels, whatever the elements are called. A picture that is used twice
// becomes one source.
void ListPictures(const XmlElement& element, std::set<std::string>& pictures) {
  if (element.Find("Image")) pictures.insert(PictureOf(element));
  for (const XmlElement& child : element.children) ListPictures(child, pictures);
}

}  // namespace

// A file that cannot be read or parsed still gets its job, without pictures; the fault is then
// told when the job runs. The pictures are sources, so one that is drawn later changes the stamp
// and the check runs again.
void AddCampaigns(Packer& packer, const std::string& content, const std::string& file) {
  std::string text;
  auto root = engine::ReadFile(content + "/" + file, text) ? std::nullopt : engine::ParseXml(text);
  std::set<std::string> beside{"tables/curves.txt", "tables/Equip_equip.csv", "tables/Hero_hero.csv"};
  if (root) ListPictures(*root, beside);
  // The campaigns file stays first: ReadXml and Fail take source 0 unless told otherwise.
  std::vector<std::string> sources{file};
  for (const std::string& one : beside) {
    if (std::filesystem::exists(content + "/" + one)) sources.push_back(one);
  }
  packer.Add(kCampaigns, file, sources);
}

void PackCampaigns(Job& job) {
  PackCollection(job);
  auto root = job.ReadXml();
  // ReadXml has just added its fault at the end, so this takes away that one and leaves those that
  // PackCollection has found.
  if (!root) return job.faults.pop_back();  // said once
  Campaigns check(job);
  for (const XmlElement& one : root->children) {
    if (one.name == "campaigns") check.Check(one);
  }
}

}  // namespace pack
