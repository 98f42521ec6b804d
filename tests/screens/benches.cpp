/*
 * Drives the debug benches: a login frame is built and described, a list of rooms is written to a
 * file, a skill id is typed for the hero, and a long list is scrolled. The first two need a bare
 * Engine, the skill a fight with a hero, and the list the whole game, since its template is loaded
 * and tapped there. Benches made by hand are filled in while their object is inactive, and
 * activating it sets them going.
 */
#include "screens/debug/benches.h"

#include "core/game_node.h"
#include "engine/device.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/input.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "tests/battle/fight.h"
#include "tests/harness/game.h"

using namespace engine;

namespace {

struct BenchTest : ::testing::Test {
  Engine engine{{}};
};

TEST_F(BenchTest, ALoginIsOneFrameAndItsAnswerIsToldBySizesOnly) {
  std::string frame = Samples::LoginFrame(), device = Device::Get().Id();
  ASSERT_GT(frame.size(), 5u);
  EXPECT_EQ(frame.substr(0, 3), std::string("\x0d\x08\x00", 3));
  // The length stands low byte first and leaves out the five bytes of the head. The casts keep
  // bytes from 0x80 up from turning negative where char is signed.
  EXPECT_EQ(size_t(uint8_t(frame[3])) + 256 * size_t(uint8_t(frame[4])), frame.size() - 5);
  EXPECT_TRUE(frame.ends_with(std::string("\x20\x00", 2) + device + std::string("\x01\x00", 2) + "0"));
  // The lengths are given because a zero byte would end the literal early. Here 0x0d is 13, 06 00
  // is 6 and 04 01 is 4 + 256 = 260; the text after them must not be repeated in the answer.
  EXPECT_EQ(Samples::Describe(std::string("\x0d\x06\x00\x04\x01secret", 11)),
            "loginResp[11]: headerTag[13] code[6] len[260]");
  EXPECT_EQ(Samples::Describe("\x0d"), "loginResp[1]: no frame");
}

TEST_F(BenchTest, TheListOfRoomsIsWrittenOnce) {
  auto write = [](std::vector<int> rooms) {
    Object& scene = Object::Make("Bench");
    scene.SetActive(false);
    scene.Add<txtTest>().levelCount = std::move(rooms);
    scene.SetActive(true);
    std::string text;
    // A false result means that the file was read.
    EXPECT_FALSE(ReadFile(Files::Get().Path("bestLevel.txt"), text));
    return text;
  };
  std::string path = Files::Get().Path("bestLevel.txt");
  ASSERT_FALSE(DeleteFile(path));
  EXPECT_EQ(write({2, 1}), "1_1_0\n1_2_0\n2_1_0\n");
  EXPECT_EQ(write({5}), "1_1_0\n1_2_0\n2_1_0\n");
}

TEST_F(Fight, ASkillIsTypedForTheHero) {
  EntityBase& hero = MakeHero();
  Object& panel = Object::Make("Panel");
  panel.SetActive(false);
  Object& line = Object::Make("InputField", &panel);
  auto& input = line.Add<InputField>();
  input.label = &line.Add<Text>();
  auto& bench = panel.Add<SkillTest_Ctrl>();
  bench.mInput = &input;
  bench.Button_Sure = &panel.Add<Button>();
  panel.SetActive(true);
  input.SetText("12x");
  input.SetText("1010001");
  bench.Button_Sure->onClick();
  EXPECT_EQ(hero.GetSkillList(), std::vector<int>{1010001});
  EXPECT_EQ(input.GetText(), "");
  EXPECT_TRUE(input.HasFocus());
  Input::Get().KeyDown(Key::Return);
  Frames(2);
  // The field is empty by now, so Return has to repeat the id that was sent last.
  EXPECT_EQ(hero.GetSkillList().size(), 2u) << "the same once more";
}

}  // namespace

// Their templates fit the components.
struct ListBenchTest : GameTest {};

TEST_F(ListBenchTest, ALongListGoesWhereItIsSent) {
  play.Frames(2);
  Object& bench = ResourceManager::Load<Template>("Bench/List")->Instantiate(GameNode::m_FrontEvent);
  play.Frames(2);
  auto shown = [&](const char* entry) {
    Object* cell = bench.FindDeep(entry);
    return cell && cell->Active() ? cell->Find("Text")->Get<Text>()->GetText() : "";
  };
  EXPECT_EQ(shown("Item_(0)"), "0000");
  bench.FindDeep("InputField")->Get<InputField>()->SetText("999");
  EXPECT_TRUE(play.Tap("ScrollTo"));
  play.Frames(60);
  EXPECT_EQ(shown("Item_(999)"), "0999");
  // A cell that has scrolled away is either gone or inactive; shown gives an empty text for both.
  EXPECT_EQ(shown("Item_(0)"), "");
  EXPECT_TRUE(play.Tap("ItemCountPlus"));
  EXPECT_EQ(shown("Item_(1000)"), "1000");
}
