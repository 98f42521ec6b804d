/*
 * Checks how pictures are found by name in atlases, how atlases are loaded, reported as missing
 * and let go, and how tags of remote files are kept. A loader made for the tests turns a line of
 * names into an atlas, so no image files are needed. A test first adds such files and then asks
 * for pictures; the name of the picture that comes back shows where it was found. The last test
 * uses the packed content instead.
 */
#include <gmock/gmock.h>

#include "core/error_reports.h"
#include "engine/assets.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "media/language_manager.h"
#include "media/remote_tags.h"
#include "media/sprite_manager.h"
#include "tables/pack.h"
#include "tables/registry.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class PicturesTest : public ::testing::Test {
 protected:
  // The loader is added in the body of the constructor, when the engine member already stands.
  PicturesTest() {
    // An atlas here is a list of names.
    Resources::Get().AddKind<SpriteAtlas>({"names"}, [this](const AssetFile& file) {
      ++loads;
      auto atlas = std::make_shared<SpriteAtlas>();
      for (size_t at = 0, end; at < file.bytes.size(); at = end + 1) {
        // After the last name find gives npos, and npos + 1 would wrap to 0 and start over for
        // ever. Cut to the size, it ends the loop: for "ab c" the names start at 0 and 3, and the
        // next start, 5, is past the end.
        end = std::min(file.bytes.find(' ', at), file.bytes.size());
        atlas->sprites.push_back(std::make_shared<Sprite>());
        atlas->sprites.back()->name = file.bytes.substr(at, end - at);
      }
      return atlas;
    });
  }
  static void Atlas(const std::string& name, const std::string& sprites) {
    Resources::Get().AddFile({"Atlas/" + name, "names", sprites, "", 1});
  }
  // Turns a missing picture into a word, so that it can be compared like the others and no null is
  // followed.
  static std::string NameOf(const SpriteManager::Picture& picture) { return picture ? picture->name : "none"; }

  int loads = 0;
  Engine engine{{}};
  core::CaughtReports reports;
  LanguageManager languages;
};

TEST_F(PicturesTest, EachKindHasItsAtlasAndItsNames) {
  TableTool::LocalModelManager tables(TableTool::TablesFromCsv({{"Skill_skill", "SkillID,SkillIcon\n1000001,12\n"}}));
  Atlas("uicommon", "Currency_Gold Currency_EquipExp_Random");
  Atlas("equips", "1040101 Sword");
  Atlas("skillicon", "12");
  Atlas("heroskillicon", "12 13");
  Atlas("map0101", "Stone");
  EXPECT_EQ(NameOf(SpriteManager::GetEquip(1040101)), "1040101");
  // Upper and lower case do not matter in the question, and the picture keeps the spelling of its
  // atlas.
  EXPECT_EQ(NameOf(SpriteManager::GetEquip("sWORD")), "Sword");
  EXPECT_EQ(NameOf(ResourceManager::GetSprite("eQuips", "sword")), "Sword");
  EXPECT_EQ(NameOf(SpriteManager::GetSkillIcon(12)), "12");
  // GetSkillIcon takes the number of the icon; this one takes the skill and finds icon 12 through
  // the table.
  EXPECT_EQ(NameOf(SpriteManager::GetSkillIconByID(1000001)), "12");
  EXPECT_EQ(NameOf(SpriteManager::GetHeroSkillIcon(1000001)), "12");
  EXPECT_EQ(NameOf(SpriteManager::GetHeroSkillIcon(5)), "none") << "no such skill";
  EXPECT_EQ(NameOf(SpriteManager::GetMap("Stone")), "Stone");
  EXPECT_EQ(NameOf(SpriteManager::GetUICommonCurrency(TableTool::EquipExp_Random)), "Currency_EquipExp_Random");
  EXPECT_EQ(NameOf(SpriteManager::GetUICommon("nothing")), "none");
  // The two misses above, an unknown skill and an unknown name, are answered without a report.
  EXPECT_TRUE(reports.Take().empty());

  // A currency without a picture of its own is shown as gold, so the player sees something, and
  // the gap is reported.
  EXPECT_EQ(NameOf(SpriteManager::GetUICommonCurrency(TableTool::Reborn)), "Currency_Gold");
  EXPECT_EQ(reports.Take().at(0).message, "GetUICommonCurrency[Reborn] is not in ConstString.PropPath");
}

TEST_F(PicturesTest, PicturesWithWordsFollowTheLanguage) {
  Atlas("dynamicui", "Title_EN Title_CN_s");
  Atlas("dynamicui_1card", "1040102_EN 1040102_CN_t");
  struct {
    // The language's code is added to the name. Russian has no pictures here and gets the English
    // ones, but the Chinese settings do not fall back: CN_t has no title and gets none.
    const char *language, *title, *card;
  } cases[] = {{"EN", "Title_EN", "1040102_EN"},
               {"CN_s", "Title_CN_s", "none"},
               {"CN_t", "none", "1040102_CN_t"},
               {"RU", "Title_EN", "1040102_EN"}};
  for (auto& one : cases) {
    languages.ChangeLanguage(one.language);
    EXPECT_EQ(NameOf(SpriteManager::DynamicGetSprite(SpriteManager::SpriteType::MainUI, "Title")), one.title);
    EXPECT_EQ(NameOf(SpriteManager::DynamicGetSprite(SpriteManager::SpriteType::CardUI, 1040102)), one.card);
  }
}

TEST_F(PicturesTest, AMissingAtlasIsReportedAndTriedAgain) {
  int errors = 0;
  int listener =
      AddLogListener([&](std::string_view, std::string_view, LogKind kind, bool) { errors += kind == LogKind::Error; });
  EXPECT_EQ(NameOf(SpriteManager::GetCharUI("hat")), "none");
  // The listener refers to a local counter, so it is removed as soon as the question is answered.
  RemoveLogListener(listener);
  std::vector<std::string> messages;
  for (auto& report : reports.Take()) messages.push_back(report.message);
  EXPECT_THAT(messages,
              ElementsAre("GetAtlas[Atlas/charui] is not found!", "GetAtlas[Atlas/charui] try sprite:hat is not found!",
                          "GetAtlas[Atlas/charui] sprite:hat is not found!"));
  EXPECT_GE(errors, 1);
  EXPECT_EQ(NameOf(SpriteManager::GetCharUI("element1201")), "none");
  EXPECT_EQ(reports.Take().size(), 2u);
  // A failed load is not remembered: once the file exists, the same question finds the picture.
  Atlas("charui", "hat");
  EXPECT_EQ(NameOf(SpriteManager::GetCharUI("hat")), "hat");
}

TEST_F(PicturesTest, UnusedAtlasesGoOneAtATime) {
  double now = 1000;
  // Time stands still unless the test moves it, and it is replaced before Init and the first
  // atlas, so that their times come from the same clock.
  Clock::Get().realTime = [&] { return now; };
  auto trim = [&] {
    for (int i = 0; i < 33 * 60; ++i) engine.Frame();
  };
  ResourceManager::Init();
  // Weak pointers watch the atlases without keeping them alive, and the pointer returned below is
  // gone at the end of its line. What is left then is held by others.
  std::weak_ptr<Vyx::VyxSpriteAtlas> atlases[3];
  for (int i = 0; i < 3; ++i) {
    Atlas("a" + std::to_string(i), "x");
    atlases[i] = ResourceManager::GetAtlas("Atlas/a" + std::to_string(i));
  }
  auto left = [&] { return std::ranges::count_if(atlases, [](auto& atlas) { return !atlas.expired(); }); };
  // The game's time is stopped to show that unused atlases are let go by real time, also during a
  // pause.
  Clock::Get().SetTimeScale(0);
  // After 299 nothing goes yet; the 2 added later make 301, which is long enough. Even then each
  // round of frames lets go of just one, though all three are due.
  now += 299;
  trim();
  EXPECT_EQ(left(), 3);
  now += 2;
  for (int still : {2, 1, 0}) {
    trim();
    EXPECT_EQ(left(), still);
  }
}

TEST_F(PicturesTest, LoadsInTheBackgroundAnswerLater) {
  Atlas("cards", "x");
  std::vector<std::string> answers;
  auto take = [&](std::shared_ptr<SpriteAtlas> atlas) { answers.push_back(atlas ? "there" : "none"); };
  // Without anyone to answer there is nothing to load, and no loader is made.
  EXPECT_FALSE(LoadSyncCtrl::Load<SpriteAtlas>("Atlas/cards", nullptr));
  ASSERT_TRUE(LoadSyncCtrl::Load<SpriteAtlas>("Atlas/cards", take));
  LoadSyncCtrl::Load<SpriteAtlas>("Atlas/nothing", take);
  // This loader is stopped at once, so its answer never comes: three loads, but two answers below.
  // A missing atlas does answer, with null, so that nobody waits for it in vain.
  LoadSyncCtrl::Load<SpriteAtlas>("Atlas/cards", take)->DeInit();
  EXPECT_EQ(Scene::Get().Roots().front()->name, "LoadSyncCtrl.Load[Atlas/cards]");
  // Even an atlas that is there is not handed over within the call, only in a later frame.
  EXPECT_TRUE(answers.empty());
  for (int i = 0; i < 10; ++i) engine.Frame();
  EXPECT_THAT(answers, ElementsAre("there", "none"));
  EXPECT_TRUE(Scene::Get().Roots().empty()) << "the loaders have gone";
}

TEST_F(PicturesTest, TagsOfRemoteFiles) {
  constexpr const char* kFile = "data/config/game_config.json";
  // A file without a tag gives an empty text, and clearing a tag leads back to that state.
  EXPECT_EQ(IAMazonS3Manager::GetLocalTag(kFile), "");
  IAMazonS3Manager::SetLocalTag(kFile, "v7");
  EXPECT_EQ(IAMazonS3Manager::GetLocalTag(kFile), "v7");
  IAMazonS3Manager::ClearFileName(kFile);
  EXPECT_EQ(IAMazonS3Manager::GetLocalTag(kFile), "");
}

TEST(PicturesOfContent, EveryCurrencyHasItsOwn) {
  // Made with the packed content and not with the fixture, whose atlases are invented.
  Engine engine({.content = PACKED_CONTENT, .files = {}});
  for (int type : {1, 2, 3, 21, 22, 23, 24, 103, 104, 105, 106, 107, 201}) {
    EXPECT_TRUE(SpriteManager::GetUICommonCurrency(TableTool::CurrencyType(type))) << type;
  }
}

}  // namespace
