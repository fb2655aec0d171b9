/*
 * Walks through the game on a simulated phone, button by button, and tells of what looks wrong.
 * go() takes a way from the shared store, follows it from home and lets look() try the buttons at
 * its end; screens reached for the first time are added as further ways until the store is used
 * up. The marks in m_ways count tries, states and faults for all tours that share it, so that they
 * divide the work. The plan may add a trouble, such as a cut line or a full disk, around each
 * press. A game that ends throws GameEnded, which go() catches.
 */
#include "tests/road/ButtonTour.h"

#include <malloc.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <limits>
#include <mutex>
#include <optional>
#include <set>
#include <tuple>

#include "engine/GLView.h"
#include "engine/TextureCache.h"
#include "framework/core/Clock.h"
#include "framework/core/Log.h"
#include "phone/Screen.h"
#include "resources/ContainerStore.h"
#include "resources/ResList.h"
#include "sample/server/World.h"
#include "tests/kit/FailingReads.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/LessonTaps.h"
#include "tests/kit/WithheldFile.h"
#include "tests/road/Deals.h"
#include "text/common.h"

namespace {

// The footer's button, on most screens.
constexpr engine::Point kHome{160, 24};
constexpr rlim_t kRoomOnFullDisk = 4000;
// A tap asks a dozen or two.
constexpr int kReadsUntilOneFails = 50;

// Guards g_errors, which the log hook fills and takeErrors() empties.
std::mutex g_mutex;
std::string g_errors;

// Keeps what is logged as an error or worse, and whatever carries the tag "ScreenEntry" at any
// level. The lines gather until takeErrors() is called, which tryButton() does once it has judged
// a tap.
void* noteError(uint32_t level, const char* tag, const char* text) {
    if (level >= static_cast<uint32_t>(LogLevel::Error) || std::string(tag) == "ScreenEntry") {
        const std::lock_guard lock(g_mutex);
        g_errors += std::string(tag) + ": " + text + "\n";
    }
    return nullptr;
}

std::string takeErrors() {
    const std::lock_guard lock(g_mutex);
    return std::exchange(g_errors, {});
}

// The game has ended, by itself or since the player wanted it.
struct GameEnded {};

std::string toText(const SharedWays::Way& way) {
    std::string text = "home";
    for (const std::string& name : way) {
        text += " > " + name;
    }
    return text;
}

// The key under which tries and answers are counted. It depends on the screen that shows at the
// moment of the call, so it must be made before the button is pressed. Buttons of the footer's
// menu share one key on all screens and aren't tried anew on each.
std::string markOf(const Button& button) {
    return (button.isInFooterMenu ? "footer" : ScreenState::now().screen) + "/" + button.name;
}

SharedWays::Way operator+(SharedWays::Way way, const std::string& name) {
    way.push_back(name);
    return way;
}

}  // namespace

// The parts build on each other: the line is given the server's address and the game the line's,
// so the game's requests pass through m_line, where they can be cut. These members must be
// declared in this order, since that is the order in which C++ initializes them.
ButtonTour::ButtonTour(SharedWays& ways, SharedWays& silent, const Plan& plan)
    : m_ways(ways),
      m_silent(silent),
      m_plan(plan),
      // The server has a disk of its own.
      m_server(0, std::make_shared<sample::World>(
                      plan.trouble == Trouble::FullDisk ? "" : m_device.path("world"), plan.who)),
      m_line(m_server.address(), {}),
      m_owner(m_device.path(), m_line.address()),
      m_phone(m_owner.phone) {}

// mark() returns how often the key was marked before, so 0 means new. The same fault on the same
// screen is told once for all tours that share m_ways, with the way that led there and a numbered
// picture.
void ButtonTour::tell(const std::string& fault) {
    const std::string line = ScreenState::now().screen + ": " + fault;
    if (m_ways.mark("fault " + line) == 0) {
        std::printf("FAULT %s\n      by %s\n", line.c_str(), toText(m_now).c_str());
        std::fflush(stdout);
        ++m_ways.faults;
        m_phone.savePicture(m_plan.folder + "/fault-" + std::to_string(m_ways.faults) + ".png");
    }
}

// Turns a game that has stopped into GameEnded, so that the callers needn't check each frame.
void ButtonTour::frames(int count) {
    for (int i = 0; i < count; ++i) {
        if (!m_phone.frame()) {
            throw GameEnded();
        }
    }
}

// Waits until the state holds still, comparing it every 6 frames. With buttons it takes 5 equal
// comparisons after the first look, thus 36 frames at least; a state like the wanted one is enough
// after one, at 12 frames. Without buttons it takes 40, or 246 frames. After 300 steps, 1800
// frames, it returns whatever shows, so callers must look at the state themselves.
void ButtonTour::settle(const ScreenState& wanted) {
    constexpr int kStep = 6;
    constexpr int kQuiet = 5;
    constexpr int kMostSteps = 300;
    // Something usually comes up on a screen without any button.
    constexpr int kQuietWithoutButtons = 40;
    ScreenState last;
    for (int step = 0, quiet = 0; step < kMostSteps; ++step) {
        frames(kStep);
        // While something is under way the state counts as blank, which sets the quiet steps back
        // to 0.
        const ScreenState now = isUnderWay() ? ScreenState() : ScreenState::now();
        quiet = now == last && !now.screen.empty() ? quiet + 1 : 0;
        last = now;
        if ((quiet > 0 && now.isLike(wanted)) || quiet >= kQuietWithoutButtons ||
            (quiet >= kQuiet && !now.buttons.empty())) {
            return;
        }
    }
}

bool ButtonTour::press(const Button& button) {
    // The place of a drag is its middle: it starts half the way before it and ends half the way
    // after.
    if (button.drag) {
        drag(button.place - *button.drag / 2, *button.drag);
        return true;
    }
    m_phone.touchBegan(0, button.place.x, button.place.y);
    frames(1);
    // An item that took the touch is selected after one frame. If it isn't, something else has the
    // touch or the item is resting; the touch is cancelled so that nothing is set off, and the
    // caller learns that there was no tap.
    if (button.item && !button.item->isSelected()) {
        engine::GLView::instance().cancelTouches();
        frames(1);
        return false;
    }
    frames(1);
    m_phone.touchEnded(0, button.place.x, button.place.y);
    return true;
}

void ButtonTour::hold(const Button& button) {
    constexpr int kLong = 45;
    m_phone.touchBegan(0, button.place.x, button.place.y);
    frames(kLong);
    m_phone.touchEnded(0, button.place.x, button.place.y);
}

// Looks for the button afresh by its name, since what was found earlier may have gone with its
// screen. False if it isn't there or doesn't take the touch.
bool ButtonTour::tap(const std::string& name) {
    const std::vector<Button> buttons = findButtons();
    const auto found = std::ranges::find(buttons, name, &Button::name);
    return found != buttons.end() && press(*found);
}

// ---- there and back -----------------------------------------------------------------------------

bool ButtonTour::comesHome() {
    // Battles, stories and lessons take their time.
    constexpr int kSteps = 400;
    // Counts how often each state was met during this call; m_waysOut remembers the buttons beyond
    // it. For one state the order is the back key, then the footer's home button, then a lesson's
    // lead or the buttons, with a drag at odd attempts where no button has an item.
    std::map<std::string, int> attempts;
    for (int i = 0; i < kSteps; ++i) {
        settle();
        if (PhoneOwner::isHome()) {
            return true;
        }
        const std::string state = ScreenState::now().toText();
        // Some menus open and close by the back key, and some screens only ask whether to end.
        const int attempt = attempts[state]++;
        // The question whether to end the game is met with the back key each time, so its buttons
        // aren't tried as ways out.
        if (attempt == 0 || isShown(rzresource::common::EXIT_GAME_STR)) {
            m_phone.backKey();
            continue;
        }
        if (attempt == 1) {
            m_phone.tap(kHome.x, kHome.y);
            continue;
        }
        // Some keep all but one button from him.
        if (findLesson() && followLesson(m_phone)) {
            continue;
        }
        std::vector<Button> buttons = findButtons();
        if (attempt % 2 && std::ranges::none_of(buttons, [](const Button& button) {
                return button.item != nullptr;
            })) {
            const auto pages = std::ranges::find_if(
                buttons, [](const Button& button) { return button.drag.has_value(); });
            if (pages != buttons.end()) {
                // Help closes on its last page.
                press(*pages);
            } else {
                // As something that he is to pull down.
                drag({160, 210}, {0, -200});
            }
            continue;
        }
        std::erase_if(buttons, [](const Button& button) { return button.drag.has_value(); });
        // What he has tried least; what says that it ends something, then what lies in front.
        std::ranges::reverse(buttons);
        // Sorted by tries, with those of a button that ends something divided by 4. Pressed 7
        // times it counts as 7 / 4 = 1 and still goes before another pressed once; at 8 it counts
        // as 2 and goes after it. The stable sort keeps the reversed order among equals.
        std::ranges::stable_sort(buttons, {}, [&](const Button& button) {
            const bool endsIt = button.item && button.name.find("やめる") != std::string::npos;
            return std::tuple(m_waysOut[state + button.name] / (endsIt ? 4 : 1), !endsIt,
                              !button.item);
        });
        // Stops at the first button that takes the touch. Those that refuse are counted too, so
        // they fall back at the next attempt.
        const bool isPressed = std::ranges::any_of(buttons, [&](const Button& button) {
            ++m_waysOut[state + button.name];
            return press(button);
        });
        if (!isPressed) {
            m_phone.tap(160, 200);
        }
    }
    return false;
}

// Moves in ten equal parts with a frame before each, so that the game sees a finger travelling:
// step 5 lies halfway. The touch ends exactly at from + way.
void ButtonTour::drag(const engine::Point& from, const engine::Point& way) {
    constexpr int kSteps = 10;
    m_phone.touchBegan(0, from.x, from.y);
    for (int step = 1; step <= kSteps; ++step) {
        frames(1);
        const engine::Point place = from + way * (static_cast<float>(step) / kSteps);
        m_phone.touchMoved(0, place.x, place.y);
    }
    m_phone.touchEnded(0, from.x + way.x, from.y + way.y);
}

// Starts from home each time, and gives up the tour if home can't be reached. The result is that
// of the last name: a step missing earlier on the way is passed over. An empty way just leads home
// and is true. m_now grows along, so that a fault is told with the steps taken so far.
bool ButtonTour::goes(const Way& way) {
    m_now = {};
    if (!comesHome()) {
        tell("can't be left");
        throw GameEnded();
    }
    bool isThere = true;
    for (const std::string& name : way) {
        m_now.push_back(name);
        // Help that comes only once may lie on the way no more.
        isThere = tap(name);
        if (isThere) {
            settle();
        }
    }
    return isThere;
}

// Looks before it acts, because the screen may still be closing after an earlier key or tap. It
// acts up to five times with a second look after each, and is true as soon as the state differs.
bool ButtonTour::leaves(const ScreenState& state, const std::function<void()>& act) {
    // Some close slowly, and others like them may wait behind.
    constexpr int kMostInARow = 5;
    for (int i = 0; i < kMostInARow; ++i) {
        frames(60);
        if (ScreenState::now() != state) {
            return true;
        }
        act();
        settle();
    }
    return ScreenState::now() != state;
}

// Tries the back key first, which is quicker than the whole way from home. A fault is told only if
// the screen had buttons, covers others, isn't part of a lesson, and stays through the further
// keys that leaves() presses. True only if a state like the wanted one shows in the end.
bool ButtonTour::comesBack(const Way& way, const ScreenState& state) {
    if (!PhoneOwner::isHome()) {
        const ScreenState before = ScreenState::now();
        m_phone.backKey();
        settle(state);
        if (ScreenState::now().isLike(state)) {
            return true;
        }
        // What has no button waits for a tap anywhere.
        if (!before.buttons.empty() && !findCoveredButtons().empty() && !findLesson() &&
            !leaves(before, [this] { m_phone.backKey(); })) {
            tell("isn't closed by the back key");
        }
    }
    return goes(way) && ScreenState::now().isLike(state);
}

// ---- what he looks at ---------------------------------------------------------------------------

void ButtonTour::look(const Way& way) {
    // The state to come back to after each button. The loop ends when no button is wanted any more
    // or the way back is lost.
    const ScreenState state = ScreenState::now();
    for (;;) {
        // What was chosen already answers once something else is.
        std::vector<Button> buttons = findButtons();
        std::erase_if(buttons, [this](const Button& button) { return !isWanted(button); });
        // The least tried goes first, so a button that doesn't answer can't hold up the others.
        const auto next = std::ranges::min_element(buttons, {}, [this](const Button& button) {
            return m_ways.getMarks("try " + markOf(button));
        });
        if (next == buttons.end()) {
            return;
        }
        tryButton(way, state, *next);
        // Some screens remember how they were left, and on a busy machine one may be late: what is
        // wrong comes again.
        if (m_plan.trouble == Trouble::DoubledTaps && !next->drag &&
            !ScreenState::now().isLike(state) && !ignoresSecondTap(way, state, next->name) &&
            !ignoresSecondTap(way, state, next->name)) {
            tell("two quick taps lead elsewhere than one");
        }
        // After a drag the way back is taken even if the state looks alike, as it may not show how
        // far a list was moved.
        if ((next->drag || !ScreenState::now().isLike(state)) && !comesBack(way, state)) {
            return;
        }
    }
}

// Limits both answers and tries. An item with a plain name is wanted until it has answered twice
// or been tried 4 times; one with " at " in its name until one answer or 2 tries. Without an item
// one answer is enough.
bool ButtonTour::isWanted(const Button& button) const {
    // Entries of lists that say the same do the same.
    const int kTries = button.name.find(" at ") == std::string::npos ? 2 : 1;
    const std::string name = markOf(button);
    return m_ways.getMarks(name) < (button.item ? kTries : 1) &&
           m_ways.getMarks("try " + name) < 2 * kTries;
}

void ButtonTour::tryButton(const Way& way, const ScreenState& state, const Button& button) {
    m_now = way + button.name;
    m_ways.note(m_plan.number, toText(m_now));
    const std::string mark = markOf(button);
    m_ways.mark("try " + mark);
    // Empties both records, so that what they hold after the press was caused by it.
    m_phone.takeRecord();
    m_server.takeRequests();
    const size_t before = lookOfScreen();
    if (m_plan.trouble == Trouble::CutDownload) {
        // Without these files the game has to load characters anew, and so meets the cut line in
        // the middle of a download.
        for (const ResEntry& entry : ResList::current->entries()) {
            if (entry.type.starts_with("character")) {
                ContainerStore::remove(entry.localPath());
            }
        }
    }
    m_line.setCut(m_plan.trouble == Trouble::CutLine || m_plan.trouble == Trouble::CutDownload);
    // The optionals keep a trouble in force from here through the press and its settling; reset()
    // ends it.
    std::optional<FileSizeLimit> fullDisk;
    if (m_plan.trouble == Trouble::FullDisk) {
        fullDisk.emplace(kRoomOnFullDisk);
    }
    std::optional<FailingReads> failing;
    if (m_plan.trouble == Trouble::FailingReads) {
        failing.emplace(kReadsUntilOneFails);
    }
    std::optional<WithheldFile> lost;
    if (m_plan.trouble == Trouble::LostPictures) {
        engine::TextureCache::instance().removeAll();
        // Another half at each try.
        const std::string salt = mark + std::to_string(m_ways.getMarks("try " + mark));
        // The hash gives the same answer for a name throughout this try, so a picture doesn't come
        // and go between two reads.
        lost.emplace([salt](const std::string& name) {
            return name.ends_with(".png") && std::hash<std::string>()(salt + name) % 2 == 0;
        });
    }
    bool isPressed = press(button);
    if (isPressed) {
        settle();
    }
    if (isPressed && lookOfScreen() == before) {
        // After a tap a button rests for a second.
        frames(60);
        isPressed = tap(button.name);
        settle();
    }
    // Last of all it is held, since some answer only to a long touch.
    if (isPressed && lookOfScreen() == before && !button.drag) {
        hold(button);
        settle();
    }
    // The line and the disk are restored before the result is judged, because arrive() saves
    // pictures and the way back needs the server.
    m_line.setCut(false);
    fullDisk.reset();
    failing.reset();
    for (int i = FailingReads::takeCount(); i > 0; --i) {
        m_ways.mark("failed reads");
    }
    lost.reset();
    if (!isPressed) {
        return;
    }
    // A drag counts as answered at once. What it has brought into view becomes a way of its own if
    // something there is wanted.
    if (button.drag) {
        m_ways.mark(mark);
        addWay(m_now);
        return;
    }
    m_ways.mark("taps");
    const ScreenState now = ScreenState::now();
    if (now != state) {
        m_ways.mark(mark);
        m_ways.mark(groupOf(mark));
        arrive(m_now, now);
    } else if (!button.item || lookOfScreen() != before || !m_phone.takeRecord().empty() ||
               !m_server.takeRequests().empty()) {
        // The state is the same, yet there was an answer: the screen looks different, the phone
        // recorded something or the server was asked. Without an item it is counted as answered in
        // any case.
        m_ways.mark(mark);
        m_ways.mark(groupOf(mark));
    } else if (!hasTextField()) {
        // Left without the mark of an answer, so the button stays wanted until its tries are used
        // up. Screens with a text field are left out.
        m_silent.add({"nothing happens by " + toText(m_now), ScreenState::now().screen, mark});
    }
    // Taken under every trouble, so that the store doesn't grow, but told only without one, where
    // no error is expected.
    const std::string errors = takeErrors();
    if (!errors.empty() && m_plan.trouble == Trouble::None) {
        tell(errors);
    }
}

// Presses the button once with a quick second tap and once without, and compares where the two
// lead. It is also true when no comparison was possible, because the way was lost, the button was
// gone or the taps came too slowly; false thus means a difference that was seen.
bool ButtonTour::ignoresSecondTap(const Way& way, const ScreenState& state,
                                  const std::string& name) {
    constexpr int kMostFrames = 12;
    // On a busy machine frames last longer, and the game takes two taps for what they are.
    constexpr int64_t kQuickMs = 250;
    std::vector<ScreenState> reached;
    for (const bool isDoubled : {true, false}) {
        if (!ScreenState::now().isLike(state) && !comesBack(way, state)) {
            return true;
        }
        // After a tap a button rests for a second.
        frames(60);
        const std::vector<Button> buttons = findButtons();
        const auto button = std::ranges::find(buttons, name, &Button::name);
        m_server.takeRequests();
        if (button == buttons.end() || !press(*button)) {
            return true;
        }
        if (isDoubled) {
            const int64_t first = Clock::monotonicMilliseconds();
            // The running count modulo 12 varies the gap between the taps from 0 to 11 frames over
            // successive calls.
            frames(m_ways.mark("doubled taps") % kMostFrames);
            if (Clock::monotonicMilliseconds() - first > kQuickMs) {
                return true;
            }
            m_phone.tap(button->place.x, button->place.y);
            m_ways.mark("quick taps");
        }
        settle();
        reached.push_back(ScreenState::now());
        std::set<std::string> asked;
        for (const GameServer::Request& request : m_server.takeRequests()) {
            // insert() reports whether the entry was new, so a second request with the same path
            // and body is noticed. GET is left out, as asking twice changes nothing.
            if (request.method != "GET" && !asked.insert(request.path + request.body).second) {
                tell("asks twice for " + request.path);
            }
        }
    }
    return reached[0].isLike(reached[1]);
}

// Examines a state only the first time that any tour reaches it. With pictures withheld, empty
// screens and lists are expected and not told.
void ButtonTour::arrive(const Way& way, const ScreenState& state) {
    if (m_ways.mark("state " + state.toText()) > 0) {
        return;
    }
    const bool mayBeBare = m_plan.trouble == Trouble::LostPictures;
    if (!mayBeBare && isEmpty()) {
        tell("is empty");
    }
    if (!mayBeBare && hasBlindList()) {
        tell("has a list that shows nothing");
    }
    const std::string& screen = state.screen;
    const int number = m_ways.mark("picture " + screen);
    // The name is cut at the first '<' and numbered from 0, so the first picture of "A<B>" becomes
    // "A-0.png". Without a '<' the whole name is used.
    m_phone.savePicture(m_plan.folder + "/" + screen.substr(0, screen.find('<')) + "-" +
                        std::to_string(number) + ".png");
    addWay(way);
    lookUnderPopup();
    if (m_plan.trouble == Trouble::DoubledTaps) {
        closeByButton(state);
    }
}

// Touches what lies under a popup just long enough to see whether the item is selected, then
// cancels, so that nothing is set off. m_now must hold at least one name, which tryButton() has
// seen to.
void ButtonTour::lookUnderPopup() {
    for (const Button& button : findCoveredButtons()) {
        // What has opened a menu closes it, too.
        if (button.name == m_now.back()) {
            continue;
        }
        m_phone.touchBegan(0, button.place.x, button.place.y);
        frames(1);
        const bool isTapped = button.item->isSelected();
        engine::GLView::instance().cancelTouches();
        frames(1);
        if (isTapped) {
            tell("a tap goes through to " + button.name);
            return;
        }
    }
}

void ButtonTour::closeByButton(const ScreenState& state) {
    const std::vector<Button> buttons = findButtons();
    const auto closing = std::ranges::find_if(buttons, [](const Button& button) {
        return std::ranges::any_of(
            std::array{"閉じる", "ＯＫ", "いいえ", "戻る", "キャンセル"},
            [&](const char* const text) { return button.name.starts_with(text); });
    });
    // Only a screen that covers other buttons is expected to close. The button is looked up again
    // for each tap, as a screen of the same kind may wait behind.
    if (closing != buttons.end() && !findCoveredButtons().empty() &&
        !leaves(state, [&] { tap(closing->name); })) {
        tell("isn't closed by " + closing->name);
    }
}

void ButtonTour::addWay(const Way& way) {
    // Adds nothing once the plan's number of screens is reached, or if no button here is wanted,
    // so the tours come to an end.
    if (m_ways.getCount() < m_plan.screens &&
        std::ranges::any_of(findButtons(),
                            [this](const Button& button) { return isWanted(button); })) {
        m_ways.add(way);
    }
}

void ButtonTour::letDaysPass() {
    constexpr int64_t kDays = 40;
    m_phone.pause();
    // In microseconds: 40 * 24 * 3600 * 1'000'000 is about 3.5e12, which needs the 64 bits of
    // kDays. The clock moves between pause and resume, so the game meets the new day as it does
    // when it returns from the background.
    Clock::advance(kDays * 24 * 3600 * 1'000'000);
    m_phone.resume();
    settle();
    const std::vector<Button> buttons = findButtons();
    // The search itself sets the marks and stops at the first button that had none, so each tour
    // that gets here tries another one.
    const auto button = std::ranges::find_if(buttons, [this](const Button& button) {
        return button.item && m_ways.mark("later " + markOf(button)) == 0;
    });
    if (button != buttons.end()) {
        m_now.push_back(button->name + ", days later");
        press(*button);
        settle();
    }
    if (!comesHome()) {
        tell("can't be left days later");
    }
}

void ButtonTour::goRounds() {
    // Caches are full by then.
    constexpr int kFirst = 4;
    constexpr double kLeftBehind = 20'000;
    constexpr double kMega = 1e6;
    // Fixed before the rounds, so that each of them covers the same ways.
    const int ways = m_ways.getCount();
    // The least of the earlier and of the later rounds: texts and answers come and go.
    std::array<double, 2> least;
    least.fill(std::numeric_limits<double>::max());
    for (int round = 1; round <= m_plan.rounds; ++round) {
        for (int i = 0; i < ways; ++i) {
            goes(m_ways.get(i));
        }
        // Every round is measured at home and at rest, so that the figures can be compared.
        goes({});
        frames(60);
        const struct mallinfo2 memory = ::mallinfo2();
        // Bytes in use on the heap plus those that malloc has mapped separately; large blocks
        // appear only in the second.
        const auto bytes = static_cast<double>(memory.uordblks + memory.hblkhd);
        if (round > kFirst) {
            // With 12 rounds the first 4 are skipped, 5 to 8 go into the earlier half and 9 to 12
            // into the later, as (12 + 4) / 2 = 8.
            double& low = least[round > (m_plan.rounds + kFirst) / 2];
            low = std::min(low, bytes);
        }
        std::printf("round %d by %d ways: %.2f MB\n", round, ways, bytes / kMega);
        std::fflush(stdout);
    }
    // With 12 rounds the later low may exceed the earlier by 6 * 20'000 = 120,000 bytes. If a half
    // had no rounds its low is still the largest double, and nothing is told.
    if (least[1] > least[0] + m_plan.rounds / 2 * kLeftBehind) {
        tell("each round leaves memory behind");
    }
}

// Needs home on the screen, since the header's figures are read from there. Fractions are dropped
// before the comparison with the header's texts.
void ButtonTour::compareWithServer() {
    const std::string phone = figuresOnPhone();
    const std::string server = figuresAtServer(m_server);
    if (phone != server) {
        tell("the phone has\n" + phone + "the server\n" + server);
    }
    const std::set<std::string> header = findFigures();
    for (const char* const figure : {"dpoint", "current_money"}) {
        const auto value = static_cast<int64_t>(m_server.userValue(figure));
        if (!header.contains(std::to_string(value))) {
            tell("the header lacks " + std::to_string(value) + " of " + figure);
        }
    }
}

// ---- the tour -----------------------------------------------------------------------------------

void ButtonTour::go() {
    // Set before the first steps, so that errors at the start are caught as well.
    LT_independence_set_hook(noteError);
    if (!m_owner.comesHome()) {
        tell("didn't come home");
        return;
    }
    try {
        while (!m_ways.isOver()) {
            const auto way = m_ways.take(m_plan.number);
            if (!way) {
                // Somebody else may find more.
                frames(30);
                continue;
            }
            if (goes(*way)) {
                look(*way);
                if (m_plan.trouble == Trouble::LaterDay && goes(*way)) {
                    letDaysPass();
                    // All is over now; somebody else goes on before that day.
                    m_ways.end(m_plan.number);
                    return;
                }
            } else if (m_ways.mark("again " + toText(*way)) < 2) {
                // A way that couldn't be followed goes back into the store twice; the third
                // failure is only printed, so it can't keep the tours going forever.
                m_ways.add(*way);
            } else {
                std::printf("lost %s\n", toText(*way).c_str());
            }
            m_ways.end(m_plan.number);
        }
        goRounds();
        if (goes({})) {
            compareWithServer();
        }
    } catch (const GameEnded&) {
        // A game that ended because the player wanted it isn't a fault; one that failed is.
        if (m_phone.hasFailed()) {
            tell("the game has failed");
        }
    }
    // Reached after GameEnded as well, so unknown requests are told even when the tour was cut
    // short.
    for (const std::string& request : m_server.takeUnknown()) {
        tell("the server doesn't know " + request);
    }
}
