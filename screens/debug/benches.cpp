/*
 * Implements six small test components that share no state with each other. Each one looks up what
 * it needs or hooks its buttons in Created. Those that must watch a key, a pending answer or a
 * moving target poll for it in FrameStep, while the list of rooms does its whole job once in
 * Created. Results can be seen in the scene or read in the debug log.
 */
#include "screens/debug/benches.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/debugger.h"
#include "core/platform_helper.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/input.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "engine/sequence.h"
#include "engine/settings.h"
#include "net/messages.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

// --- two clips ---

void AnimationTest::Created() {
  ani = GetObject().Get<ClipPlayer>();
  if (!ani) return;
  for (const std::string& clip : {AniString, AniString2}) {
    if (ClipState* state = ani->GetState(clip)) state->speed = 0.5f;
  }
  // At half speed the first clip lasts twice its length, so 1.5 seconds become a wait of 3.
  // Without such a clip, time keeps its 0.
  if (ClipState* first = ani->GetState(AniString)) time = first->Length() * 2;
}

void AnimationTest::FrameStep() {
  if (!ani || !Input::Get().WentDown(Key::A)) return;
  ani->Play(AniString);
  Sequence::Make(this).Wait(time).Call([this] { ani->Play(AniString2); });
}

// --- a login ---

namespace {

constexpr const char* kTestUser = "login-bench";

}  // namespace

std::string Samples::LoginFrame() {
  GameProtocol::CUserLoginPacket packet;
  packet.header = {kTestUser, PlatformHelper::GetAppVersionCode(), Device::Get().Id(),
                   "0"};  // nobody that the server knows
  return packet.buildPacket();
}
// Reads the five bytes of the head: the tag at 0, the code at 1 and 2, the length at 3 and 4, low
// byte first. The bytes 0x34 0x12 give 0x1234, which is 4660. The cast to uint8_t keeps bytes
// above 127 from turning negative. A shorter reply is reported by its size alone, because reading
// the head would run past its end.
std::string Samples::Describe(std::string_view reply) {
  if (reply.size() < 5) return FormatString("loginResp[{0}]: no frame", reply.size());
  auto at = [&](size_t place) { return int(uint8_t(reply[place])) | int(uint8_t(reply[place + 1])) << 8; };
  return FormatString("loginResp[{0}]: headerTag[{1}] code[{2}] len[{3}]", reply.size(), int(uint8_t(reply[0])), at(1),
                      at(3));
}

void Samples::Created() {
  if (auto* button = GetObject().Get<Button>()) button->onClick.Add({this, &Samples::Send});
}

void Samples::Send() {
  std::string host = Settings::Get().GetText(kHost);
  if (host.empty()) return Debugger::Log(FormatString("no server for the login: set {0}", kHost));
  std::string frame = LoginFrame();
  // Logged before the frame is moved into the call, after which its size can't be relied on.
  Debugger::Log(FormatString("postUserLoginData[{0}]", frame.size()));
  call_ = Http::Get().Send({.method = "PUT", .url = "https://" + host + ":4433", .body = std::move(frame)});
  waits_ = true;
}

// Polls the call that Send started. The flag is cleared before the report, so one answer is logged
// once; a status other than 200 is logged with its error instead of a head.
void Samples::FrameStep() {
  if (!waits_ || !call_.Done()) return;
  waits_ = false;
  Debugger::Log(call_.Status() == 200 ? Describe(call_.Body())
                                      : FormatString("no login: {0} {1}", call_.Status(), call_.Error()));
}

// --- a long list ---

void Test_GridInfinity::Created() {
  // Added before Init, so that any cell which Init fills already gets its number.
  infinity->updateChildCallBack.Add({this, &Test_GridInfinity::UpdateChildCallbak});
  infinity->Init(initDisplayCount, initItemCount, copyItem.get());
  struct {
    const char* name;
    void (Test_GridInfinity::*click)();
  } buttons[] = {{"ScrollTo", &Test_GridInfinity::OnClickScrollTo},
                 {"Refresh", &Test_GridInfinity::OnClickRefresh},
                 {"ItemCountPlus", &Test_GridInfinity::OnClickItemCountPlus},
                 {"ItemCountMinus", &Test_GridInfinity::OnClickItemCountMinus}};
  // A name that isn't found, or an object without a Button, is skipped, so a scene may leave some
  // of these buttons out.
  for (auto& [name, click] : buttons) {
    Object* object = GetObject().FindDeep(name);
    if (auto* button = object ? object->Get<Button>() : nullptr) button->onClick.Add({this, click});
  }
}

void Test_GridInfinity::OnClickScrollTo() {
  // Text that is no number scrolls nowhere. Without the optional input field the text counts as
  // empty.
  if (auto index = ParseNumber<int>(inputItemIndex ? inputItemIndex->GetText() : "")) infinity->ScrollToItem(*index);
}

void Test_GridInfinity::UpdateChildCallbak(int index, Object& item) {
  Object* label = item.Find("Text");
  // Four digits at least: index 7 shows as 0007.
  if (auto* text = label ? label->Get<Text>() : nullptr) text->SetText(FormatString("{0:D4}", index));
  Debugger::Log(FormatString("UpdateChildCallbak: {0}", index));
}

// --- a walk ---

void Navtest::Created() { entity = GetObject().Get<EntityBase>(); }

// Looks the target up again each frame, so it follows whatever is first under BattleRoot at that
// moment. The height difference is dropped to keep the walk level. The step is capped by the
// distance left: at speed 2 a frame of 0.05 seconds allows 0.1 units, but with 0.04 to go it moves
// 0.04 and doesn't overshoot.
void Navtest::FrameStep() {
  Object* battle = Scene::Get().Find("BattleRoot");
  target = battle ? battle->Child(0) : nullptr;
  if (!target || !entity || !entity->m_HPSlider) return;
  Vec3 way = target->Position() - entity->position();
  way.y = 0;
  float step = std::min(speed * Clock::Get().Delta(), way.Length());
  entity->SelfMoveBy(way.Normalized() * step);
}

// --- the list of rooms ---

void txtTest::Created() {
  std::string path = Files::Get().Path(_txtPath), lines;
  // A file that exists is never rewritten, so a changed levelCount has an effect only once the
  // file is gone.
  if (FileExists(path)) return;
  // Chapters count from 1 in the text but from 0 in the vector: levelCount {2, 1} gives 1_1_0,
  // 1_2_0 and 2_1_0.
  for (size_t chapter = 1; chapter <= levelCount.size(); ++chapter) {
    for (int level = 1; level <= levelCount[chapter - 1]; ++level) lines += FormatString("{0}_{1}_0\n", chapter, level);
  }
  if (auto error = WriteFile(path, lines)) Debugger::LogError(path + ": " + error.message());
}

// --- a skill ---

void SkillTest_Ctrl::Created() {
  // The old skillid is the fallback, so text that is no number leaves it alone. That is why Learn
  // can empty the field and a further Enter still gives the same skill.
  mInput->onValueChanged.Add({this, [this](const std::string& text) { skillid = ParseNumber(text, skillid); }});
  Button_Sure->onClick.Add({this, &SkillTest_Ctrl::Learn});
}

void SkillTest_Ctrl::FrameStep() {
  if (Input::Get().WentDown(Key::Return) || Input::Get().WentDown(Key::KeypadEnter)) Learn();
}

void SkillTest_Ctrl::Learn() {
  if (EntityBase* hero = GameLogic::Self()) hero->AddSkillTest(skillid);
  mInput->SetText("");
  mInput->Focus();
}
