#include "app/Game.h"

#include <malloc.h>

#include <chrono>
#include <filesystem>
#include <random>
#include <thread>

#include "app/ArenaStart.h"
#include "core/chance/DependentRandom.h"
#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/DeveloperMode.h"
#include "data/player/PlayersOwn.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/base/log_output.h"
#include "engine/base/random.h"
#include "engine/files/assets.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/input/input.h"
#include "engine/input/pointer.h"
#include "engine/input/window_input.h"
#include "engine/paint/theme.h"
#include "engine/render/gl.h"
#include "engine/render/scenery.h"
#include "engine/world/scenes.h"
#include "flow/GameFSM.h"
#include "flow/SavingTrouble.h"
#include "rules/fight/CombatRandom.h"
#include "rules/matches/MatchBook.h"
#include "services/standins/DesktopReminders.h"
#include "windows/achievements/QevAchievementWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/SupportPageWindow.h"
#include "windows/shop/AdvertWindow.h"
#include "windows/shop/StorePaymentWindow.h"

namespace {
constexpr double SIMULATED_STEP = 1.0 / 60;
constexpr double LONGEST_STEP = 0.25;  // after a hitch the game goes on where it was

// A steady clock does not jump when the system's time is set. Only differences between two of
// these values mean something.
double Now() {
  using namespace std::chrono;
  return duration<double>(steady_clock::now().time_since_epoch()).count();
}
constexpr const char* FULL_SCREEN = "FullScreen";  // among the preferences

// In the player's language, though nothing of the game has begun.
std::string FirstWords(const char* key) {
  auto& texts = LocalizationManager::getInstance();
  if (!texts.hasLanguageLoaded() && !texts.LoadLanguageV2(DeviceStandIn::SystemLanguage())) texts.LoadLanguageV2("EN");
  return texts.GetText(key);
}
// Left by a second start: the first one's window is wanted, which may be hidden.
std::string CallIn(const std::string& folder) { return folder + "/called"; }
TimeSpan Ticks(double seconds) { return TimeSpan{int64_t(seconds * TimeSpan::PER_SECOND)}; }
}  // namespace

Game::Folders::Folders(const Options& options) {
  Files::SetDataFolder(options.dataFolder.empty() ? Files::DataFolder() : options.dataFolder);  // and clears it up
  if (!options.record.empty()) MatchBook::recordFile = std::filesystem::absolute(options.record);
  // The game that holds the folder looks for this file in FollowWindow and then brings its window
  // back.
  if (options.Plays() && !Files::ClaimDataFolder()) {
    if (options.IsForAPerson()) Files::Write(CallIn(Files::DataFolder()), "");
    throw std::runtime_error(FirstWords("GAME_IS_OPEN_ALREADY"));
  }
  // A headless game works without background threads and sets its own clock, which Frame then
  // moves on step by step.
  Background::SetThreaded(!options.headless);
  if (options.headless) DeviceClock::Set(DeviceClock::UtcNow());
}

Game::Game(const Options& options) : options_(options), folders_(options), outside_(std::make_unique<StandIns>()) {
  if (options.headless) {
    Ui::Get().SetScreen(options.width, options.height);
    if (options.draws) OpenScreen(false);
  } else {
    if (options.IsForAPerson() && !DeveloperMode::IsOn()) Log::ShowOnlyFaults();
    std::string fault = OpenScreen(true);
    if (fault.starts_with(Screen::NO_OPENGL)) throw std::runtime_error(FirstWords("NO_OPENGL"));
    // Whoever names a video driver, with whatever value, has chosen it on purpose: then an
    // invisible window is accepted too.
    bool isWanted = getenv("SDL_VIDEODRIVER");
    if (!screen_ || !(screen_->IsVisible() || isWanted))
      throw std::runtime_error("there is no display to open a window on; --headless needs none");
    Ui::Get().SetScreen(screen_->Width(), screen_->Height());
    std::string error;
    sound_ = SoundOutput::Open(&error);
    // The game can do without sound: sound_ stays null, and its users test it.
    if (!sound_) Log::Warning("[WARNING] {0}: the game goes on in silence", error);
    // Simulated games repeat, a player's do not.
    Random::General().Seed(std::random_device()());
    CombatRandom::SetSeed(Zuv::DependentRandom::seedID, std::random_device()(), "Game");
  }
  // This function holds a pointer to the game, so the destructor takes it away again.
  DeveloperMode::EndProgram() = [this] { isClosed_ = true; };
  if (options.IsForAPerson()) {
    if (DeveloperMode::IsOn())
      Input::Get().onEvent.Add(&scope_, [this](const InputEvent& e) {
        // While something has the focus, keys belong to it and take no screenshots.
        if (e.what == InputEvent::KeyDown && !Pointers::Get().Focused()) screenShots_.Answer(e.key);
      });
    outside_->notifications.UseDesktop(Files::DataFolder());
    outside_->device.openSettings = DesktopReminders::OpenSettings;
  }
  // A headless game can have a screen as well, for drawing pictures, but nothing may happen to a
  // window there; so both are tested here and in the next two handlers.
  outside_->device.onMoveToBackground.Add(&scope_, [this] {
    if (screen_ && !options_.headless) screen_->Minimise();
  });
  outside_->device.onKeepAwake.Add(&scope_, [this](bool awake) {
    if (screen_ && !options_.headless) screen_->KeepAwake(awake);
  });
  outside_->sharing.onOpen.Add(&scope_, [this](const std::string& address) {
    if (screen_ && !options_.headless) screen_->OpenLink(address);
  });
  outside_->support.onPage.Add(&scope_, [](const std::string& page) { QevWindow::Of<SupportPageWindow>().Open(page); });
  outside_->games.onAchievements.Add(&scope_, [] { QevWindow::Of<QevAchievementWindow>().Open(); });
  outside_->purchases.askPlayer = [](const Product& product, std::function<void(bool)> answer) {
    QevWindow::Of<StorePaymentWindow>().Open(product, std::move(answer));
  };
  outside_->adverts.play = [](std::function<void(bool)> answer) {
    QevWindow::Of<AdvertWindow>().Open(std::move(answer));
  };
  outside_->network.onChange.Add(&scope_, [this](bool up) {
    auto fail = [](const std::string&) { return ScriptedDownloads::Answer{"", 0, "No connection"}; };
    // While the connection is down this object exists and its answer is an empty text with status
    // 0; it is dropped when the connection comes back.
    cutOff_ = up ? nullptr : std::make_unique<ScriptedDownloads>(fail);
  });
  world_.onDraw.Add(&scope_, [this] {
    if (draws_) Draw();
  });
}

Game::~Game() {
  DeveloperMode::EndProgram() = nullptr;
  world_.Quit();
  // A paused game has told the notifications already, in Pause.
  if (!isPaused_) outside_->notifications.PlayerLeaves();
  // The order matters: what the objects still hand to the background as they go is waited for
  // next, and the preferences are written after that.
  world_.DestroyEverything();
  Background::WaitForAll();
  Preferences::Flush();
  EndsWithPlayer::EndAll();
}

void Game::Begin() {
  GameFSM::needsNoLessons = options_.experienced;
  if (!options_.arena.empty())
    ArenaStart::Begin(options_.arena, options_.seed, false);
  else if (!options_.fight.empty())
    ArenaStart::Begin(options_.fight, options_.seed, true);
  else
    Scenes::Load("Loader");
  // Otherwise the first step would be measured from a moment before the game began.
  lastPicture_ = Now();
}

std::string Game::OpenScreen(bool visible) {
  std::string error;
  Screen::Settings settings{"Carvalon", options_.width, options_.height, visible};
  // A size that was asked for wins over one that suits the display.
  settings.suitsDisplay = visible && !options_.hasSize;
  settings.fullScreen = isFullScreen_ = visible && options_.IsForAPerson() && Preferences::GetInt(FULL_SCREEN);
  screen_ = Screen::Open(settings, &error);
  if (!screen_) return Log::Error("[ERROR] {0}", error), error;
  renderer_ = std::make_unique<Renderer>(world_);
  if (!visible) renderer_->quality.samples = 4;  // nobody waits for the next picture
  painter_ = std::make_unique<Painter>();
  if (visible) ShowEmblem();
  return "";
}

// On the window, in the task bar, and beside the reminders of the closed game.
void Game::ShowEmblem() {
  constexpr int SIDE = 128, EDGE = 7;
  constexpr float RADIUS = SIDE / 2.0f;
  constexpr Area ALL{0, 0, SIDE, SIDE};
  const Colour ink = Theme::Get().colours.ink;
  const auto& coin = Theme::Get().fills.saffron;
  screen_->Begin();
  painter_->Begin(screen_->Width(), screen_->Height(), 1);
  painter_->Box(ALL, {.top = ink, .bottom = ink});
  painter_->Box(ALL.Inset(EDGE), {.radius = RADIUS - EDGE, .top = coin.top, .bottom = coin.bottom});
  painter_->Icon("helmet", ALL.Inset(SIDE / 6));
  painter_->End();
  // The coin was drawn to the screen only to be read back here. A window smaller than the emblem
  // can't hold it, and then there is no icon.
  Picture frame = screen_->Read(), emblem{SIDE, SIDE, {}};
  if (frame.width < SIDE || frame.height < SIDE) return;
  for (int y = 0; y < SIDE; ++y)
    for (int x = 0; x < SIDE; ++x) {
      const uint8_t* pixel = frame.At(x, y);
      // The distance in pixels from the rim, positive within: 2 gives an alpha of 255, 0 gives 127
      // and -0.5 gives 0, which makes the edge smooth.
      float inside = RADIUS - glm::distance(vec2(x, y) + 0.5f, vec2(RADIUS));  // it is round
      auto alpha = uint8_t(std::clamp(inside + 0.5f, 0.0f, 1.0f) * 255);
      emblem.rgba.insert(emblem.rgba.end(), {pixel[0], pixel[1], pixel[2], alpha});
    }
  screen_->SetIcon(emblem);
  if (options_.IsForAPerson()) emblem.WritePng(DesktopReminders::IconIn(Files::DataFolder()));
}

bool Game::Frame() {
  double step = SIMULATED_STEP;
  if (!options_.headless) {
    if (!FollowWindow()) return false;
    // The limit applies before the speed: at speed 4 a long hitch still becomes a step of a whole
    // second.
    step = std::min(WaitForNextPicture(), LONGEST_STEP) * options_.speed;
    // Only the part that real time does not supply is added: at speed 4, a picture after 0.02
    // seconds makes a step of 0.08, and the clock is moved on by 0.06.
    DeviceClock::Advance(Ticks(step - step / options_.speed));
    draws_ = true;
    GiveBackMemory();
  } else {
    DeviceClock::Advance(Ticks(step));
  }
  age_ += step;
  // A paused game still follows its window and its clock, but the world, the services and the
  // sound stand still.
  if (isPaused_) return true;
  world_.Frame(step);
  outside_->Update(step);
  if (sound_) sound_->Update(float(step));
  return !isClosed_;
}

// What loading and windows needed goes back to the system: soon after a scene has come, then ever more rarely.
void Game::GiveBackMemory() {
  constexpr double SETTLED = 5;
  if (Scenes::Active() != scene_) scene_ = Scenes::Active(), cameAt_ = age_, givesBackAt_ = age_ + SETTLED;
  if (age_ < givesBackAt_) return;
  // The waiting time doubles: for a scene that came at 100 seconds this happens at 105, 110, 120
  // and 140.
  givesBackAt_ = age_ + (age_ - cameAt_);
  Scenery::ForgetUnused();
  if (epoxy_gl_version() >= 41) glReleaseShaderCompiler();  // the next program brings it back
  // Comes last, since it can return only memory that has been freed by then.
  malloc_trim(0);
}

void Game::Run() {
  while (Frame()) {
  }
  Pause(true);  // whoever closes the window leaves as well
}

bool Game::FollowWindow() {
  WindowNews news = ReadWindow(*screen_, Input::Get(), isPaused_);
  if (news.wantsFullScreen) {
    screen_->SetFullScreen(isFullScreen_ = !isFullScreen_);
    Preferences::SetInt(FULL_SCREEN, isFullScreen_);
  }
  // News about hiding is optional: without any, the game stays as it is.
  if (news.isHidden && *news.isHidden != isPaused_) Pause(*news.isHidden);
  if (news.isClosed) Close();
  // Delete also tells whether the file was there, so each call from a second start is answered
  // once.
  if (options_.IsForAPerson() && Files::Delete(CallIn(Files::DataFolder()))) screen_->ComeBack();
  screen_->Follow();
  Ui::Get().SetScreen(screen_->Width(), screen_->Height());
  return !isClosed_;
}

void Game::Close() {
  // When the player is asked first, the game stays open until the answer comes. Once closed it
  // remains so, since both places only add to the flag.
  isClosed_ |= !SavingTrouble::AsksBeforeLeaving([this](bool leaves) { isClosed_ |= leaves; });
}

// The screen's own rhythm holds the game back where there is one; this does it elsewhere.
double Game::WaitForNextPicture() {
  constexpr int BESIDE_OTHERS = 30;  // while the player is at another window
  int rate = screen_->HasFocus() ? world_.pictureRate : std::min(world_.pictureRate, BESIDE_OTHERS);
  // The lower limit of 1 prevents a division by zero. At another window a rate of 60 becomes 30,
  // so the next picture is due 33 ms after the last.
  double due = lastPicture_ + 1.0 / std::max(rate, 1);
  if (double now = Now(); now < due) std::this_thread::sleep_for(std::chrono::duration<double>(due - now));
  // Read again because a sleep can last longer than asked: the step is the time that really
  // passed.
  double now = Now();
  return now - std::exchange(lastPicture_, now);
}

void Game::Draw(bool withWindows) {
  screen_->Begin();
  // The scene comes first, as the windows lie over it.
  renderer_->Draw();
  painter_->Begin(screen_->Width(), screen_->Height(), Ui::Get().Screen().scale);
  if (withWindows) Ui::Get().Draw(*painter_);
  painter_->End();
  screen_->End();
}

namespace {
// Nobody knows whether the game will come back: what is being saved and sent gets there first.
void FinishSaving(World& world, StandIns& outside) {
  constexpr int MOST_ROUNDS = 20;
  // An answer may set off more work, so one round is not enough. The limit keeps a save that does
  // not come to its end from holding up the leaving forever.
  for (int i = 0; i < MOST_ROUNDS; ++i) {
    Background::WaitForAll();
    if (!SaveGameManager::Instance || !SaveGameManager::Instance->IsSaving()) return;
    Background::RunAnswers();
    // A step of 0 lets the services do their part without any time going by.
    outside.Update(0);
    world.onAnswers.Raise();
  }
}
}  // namespace

void Game::Pause(bool paused) {
  // Only a change counts: when a hidden window is closed, the second call does nothing.
  if (std::exchange(isPaused_, paused) == paused) return;
  world_.Pause(paused);
  if (sound_) sound_->Pause(paused);
  if (!paused) return outside_->notifications.PlayerReturns();
  outside_->notifications.PlayerLeaves();
  FinishSaving(world_, *outside_);
  Preferences::Flush();
}

// The time passes between leaving and coming back, so the game meets it as an absence and not as
// one long frame. A game that was paused before stays paused.
void Game::Sleep(double seconds) {
  bool wasPaused = isPaused_;
  Pause(true);
  DeviceClock::Advance(Ticks(seconds));
  if (!wasPaused) Pause(false);
}

std::optional<Picture> Game::Look(const ScreenShotTaker::Shot& shot, std::string* error) {
  if (!screen_) {
    OpenScreen(false);
    if (!screen_) {
      if (error) *error = "there is no OpenGL to draw with";
      return {};
    }
    Frame();  // the scene behind windows is drawn again
    Draw();   // models that stand in windows have their pictures from now on
    Frame();
  }
  auto setDetail = [this](int times) {
    screen_->SetDetail(times);
    // The windows have to learn the size that goes with the new detail.
    Ui::Get().SetScreen(screen_->Width(), screen_->Height());
  };
  if (shot.resolutionMultiplier > 1) setDetail(shot.resolutionMultiplier);
  Draw(!shot.onlyScene);
  Picture picture = screen_->Read();
  // Only after reading, or the picture would lose the detail it was drawn with.
  if (shot.resolutionMultiplier > 1) setDetail(1);
  return picture;
}

void Game::SetSize(int width, int height) {
  if (screen_) screen_->Resize(width, height);
  // Holds without a screen too: the windows are laid out for this size all the same.
  Ui::Get().SetScreen(width, height);
}

void Game::ForgetAssets() {
  Assets::Forget();
  if (sound_) sound_->Forget();
}
