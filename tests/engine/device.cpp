/*
 * Checks what Device knows and passes on: an id that outlasts the object, pausing and quitting,
 * the number of a language, and addresses for the browser. State changes go in through SetPaused
 * and Quit and come out as callbacks, or as calls on components when an engine runs, without
 * repeats.
 */
#include "engine/device.h"

#include <filesystem>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/object.h"

namespace engine {
namespace {

TEST(Device, KeepsItsId) {
  Files files("");
  // Each Device() is a new object, so an id that stays the same must come from the disk.
  std::string path = files.Path("device_id"), id = Device().Id();
  EXPECT_EQ(id.size(), 32u);
  EXPECT_EQ(Device().Id(), id);
  // The file functions return something that is false on success, hence ASSERT_FALSE. Seven
  // characters stand for a file that was only half written.
  ASSERT_FALSE(WriteFile(path, id.substr(0, 7)));
  EXPECT_EQ(Device().Id(), id) << "there is a second one";
  ASSERT_FALSE(DeleteFile(path));
  EXPECT_EQ(Device().Id(), id) << "what is enciphered with it could not be read any more";
  // Only when both copies are damaged is a new id made, and that one is kept from then on.
  for (const char* ending : {"", ".backup"}) ASSERT_FALSE(WriteFile(path + ending, id.substr(0, 7)));
  std::string next = Device().Id();
  EXPECT_EQ(next.size(), 32u);
  EXPECT_NE(next, id);
  EXPECT_EQ(Device().Id(), next);

  // One that could not be read for a moment was replaced: the server saw a stranger.
  ASSERT_FALSE(RenameFile(path, path + ".away"));
  // A link to itself makes opening fail with an error other than "not there". The caller still
  // gets an id of full length and one error is logged, but the stored id must survive for the time
  // when the file can be read again.
  std::filesystem::create_symlink(path, path);
  int told = 0, listener = AddLogListener([&](auto, auto, LogKind kind, bool) { told += kind == LogKind::Error; });
  EXPECT_EQ(Device().Id().size(), 32u);
  RemoveLogListener(listener);
  EXPECT_EQ(told, 1);
  ASSERT_FALSE(RenameFile(path + ".away", path));
  EXPECT_EQ(Device().Id(), next);
}

TEST(Device, TellsPauseAndQuitOnceEach) {
  std::string told;
  {
    Device device;
    device.onPaused.Add([&](bool paused) { told += paused ? "p" : "r"; });
    device.onQuitting.Add([&] { told += Device::AppRunning() ? "still running" : "q"; });
    // The first call tells r although nothing was paused: it marks the beginning. After that only
    // changes are told, so five calls give "rpr".
    for (bool paused : {false, false, true, true, false}) device.SetPaused(paused);
    EXPECT_TRUE(Device::AppRunning());
    device.Quit();
    EXPECT_TRUE(device.QuitAsked() && Device::AppRunning()) << "the frame goes on to its end";
    // Quit only notes the wish; this tells it, once however often it is called. Inside the
    // callback AppRunning is already false.
    device.TellQuitting();
    device.TellQuitting();
  }
  EXPECT_EQ(told, "rprq");
  EXPECT_FALSE(Device::AppRunning());

  told.clear();
  Device minimised;
  minimised.onPaused.Add([&](bool paused) { told += paused ? "p" : "r"; });
  minimised.SetPaused(true);
  EXPECT_EQ(told, "rp") << "an app that starts in the background has still begun";
}

class Listener : public Component {
 public:
  static inline std::string told;
  void AppPaused(bool paused) override {
    told += paused ? "p" : "r";
    // Thrown after the p is noted. The later r and q show that a failing component still hears
    // what follows.
    if (paused) throw std::runtime_error("(expected here)");
  }
  void AppQuitting() override { told += "q"; }
};

TEST(Device, ComponentsHearOfTheLifeOfTheApp) {
  Listener::told.clear();
  {
    Engine engine({});
    Object::Make("app").Add<Listener>();
    engine.Frame();
    engine.Frame();
    // Two frames have run, but the beginning is told once.
    EXPECT_EQ(Listener::told, "r");
    Device::Get().SetPaused(true);
    Device::Get().SetPaused(false);
    EXPECT_TRUE(engine.Running());
    Device::Get().Quit();
    // The q is checked only after this block, because without another frame it is the engine's end
    // that tells the components.
    EXPECT_FALSE(engine.Running());
  }
  EXPECT_EQ(Listener::told, "rprq");
}

TEST(Device, KnowsLanguagesByNumber) {
  // For Chinese, the region or script decides between 40 and 41. What is not recognised, even an
  // empty text, gives 42; "f_r" must not be read as "fr".
  std::pair<const char*, int> cases[] = {
      {"C", 10},     {"C.UTF-8", 10},  {"en_GB.UTF-8", 10}, {"zh_CN.UTF-8", 40}, {"zh_TW", 41}, {"zh-Hant", 41},
      {"pt_BR", 28}, {"sr@latin", 31}, {"nb_NO", 26},       {"vi_VN", 39},       {"af", 0},     {"ar_EG.UTF-8", 1},
      {"ru_RU", 30}, {"es_ES", 34},    {"ko_KR", 23},       {"xx", 42},          {"f_r", 42},   {"", 42}};
  for (auto [locale, number] : cases) EXPECT_EQ(Device::LanguageNumber(locale), number) << locale;
}

TEST(Device, OpensHttpsAddressesOnly) {
  Device device;
  std::string opened;
  EXPECT_FALSE(device.OpenAddress("https://example.org/")) << "there is no browser";
  device.browser = [&](const std::string& address) {
    opened += address + "\n";
    return true;
  };
  EXPECT_TRUE(device.OpenAddress("https://example.org/app?id=1"));
  // Refused are other schemes, a missing host, and any blank or line break, even after a good
  // address. The browser function must not be called for them, so opened keeps just the one line.
  for (const char* address : {"http://example.org", "file:///etc/passwd", "https://", "https:///x", "--help", "",
                              "https://example.org/ --new-window", "https://example.org/\nx"}) {
    EXPECT_FALSE(device.OpenAddress(address)) << address;
  }
  EXPECT_EQ(opened, "https://example.org/app?id=1\n");
}

}  // namespace
}  // namespace engine
