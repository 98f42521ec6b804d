// Whatever the save files hold, the game starts and goes on. Repeated with other seeds by --gtest_repeat
// --gtest_shuffle.
#include "tests/save/hour.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

struct DamageTest : PlayerTest {
  // The number before the battle file is the account, 0 when nobody has logged in.
  const std::string names[3] = {"localsave.txt", "localequip.txt", "0-battle.txt"};

  DamageTest() : PlayerTest(Content()) {}
  void Play() {
    Start();
    PlayAnHour(*player);
  }
};

TEST_F(DamageTest, NoBytesStopTheGame) {
  engine::Generator chance(uint64_t(testing::UnitTest::GetInstance()->random_seed()));
  Play();
  // Mail, a second piece and a run put something into each of the three files, so that there are
  // values to damage.
  GameProtocol::CMailInfo mail;
  mail.m_nMailID = 1;
  mail.m_strTitle = "金";
  Mail().AddMail(mail);
  EquipOne piece = GetNewEquipByID(5, 1);
  piece.UniqueID = "second";
  AddEquipInternal(piece);
  BattleIn_AddEquip(piece);
  BattleIn_UpdateSkill(3);
  player.reset();
  std::string whole[3];
  // The files are read once the player is gone and no longer writes to them.
  for (int i = 0; i < 3; ++i) whole[i] = utils.GetXmlFileString(names[i]);
  ASSERT_FALSE(whole[0].empty() || whole[1].empty() || whole[2].empty());

  const char* pieces[] = {"null", "-1",         "99999999999999999999", "1e308", "\"x\"", "[]", "{}",
                          "true", "2147483647", "9223372036854775807"};
  for (int round = 0; round < 20; ++round) {
    for (int i = 0; i < 3; ++i) {
      std::string text = whole[i];
      // Up to five changes for each file, since the upper bound is not included. One in three sets
      // a byte to any value; the others replace what stands between a colon and the next comma or
      // brace, which may cut a list in two.
      for (int change = chance.Int(0, 6); change > 0; --change) {
        size_t at = size_t(chance.Int(0, int(text.size())));
        if (chance.Int(0, 3) == 0) {
          text[at] = char(chance.Int(0, 256));
        } else {  // another value where one stands
          at = text.find(':', at);
          size_t end = at == text.npos ? at : text.find_first_of(",}", at);
          if (end != text.npos) text.replace(at + 1, end - at - 1, pieces[chance.Int(0, 10)]);
        }
      }
      ASSERT_FALSE(engine::WriteFile(utils.GetFullPath(names[i]), text));
    }
    Play();
    EXPECT_FALSE(player->equips.list.empty());
    player.reset();
    // The second start reads what the game has saved after the damage, which must load too.
    Start();
    player.reset();
  }
}

}  // namespace
}  // namespace LocalSave
