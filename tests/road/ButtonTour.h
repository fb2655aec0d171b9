#pragma once

#include <functional>
#include <map>
#include <string>

#include "tests/kit/Buttons.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/Line.h"
#include "tests/road/Player.h"
#include "tests/road/SharedWays.h"

// Somebody who taps each button that he finds, and those behind it, and comes back. What is wrong
// with a screen he tells; several of them share the work, each in a process of its own.
class ButtonTour {
public:
    enum class Trouble {
        None,
        // At each tap nobody hears the phone for a while.
        CutLine,
        // The same, while the phone lacks what it has downloaded of characters.
        CutDownload,
        // At each tap nothing can be written.
        FullDisk,
        // Of what is read of his data some can't be.
        FailingReads,
        // What comes by a tap lacks half of its pictures.
        LostPictures,
        // Some days pass while he looks at a screen, and with them its event.
        LaterDay,
        // What opens something is tapped twice, quickly; popups are closed by their buttons.
        DoubledTaps,
    };
    struct Plan {
        int number = 0;  // of the explorer
        std::string who = "veteran";
        Trouble trouble = Trouble::None;
        // So often he goes all ways once more, to see what memory they leave behind.
        int rounds = 0;
        // After so many with buttons it is enough.
        int screens = 5000;
        // Pictures of all screens.
        std::string folder;
    };

    // Buttons that didn't answer go to "silent", as the fault, the screen and the mark that one
    // gets once it does: what is chosen already doesn't answer, either.
    ButtonTour(SharedWays& ways, SharedWays& silent, const Plan& plan);

    // Those that look alike on a screen: one of a choice may be taken already, or too many are.
    static std::string groupOf(const std::string& mark) {
        return "group " + mark.substr(0, mark.find(" at "));
    }

    // Until nothing is left to do, or the game has to begin anew.
    void go();

private:
    using Way = SharedWays::Way;

    void tell(const std::string& fault);
    void frames(int count);
    // Until nothing moves but animations, or he sees what he has waited for.
    void settle(const ScreenState& wanted = {});
    // False when something else lies over it.
    bool press(const Button& button);
    void hold(const Button& button);
    bool tap(const std::string& name);

    bool comesHome();
    void drag(const engine::Point& from, const engine::Point& way);
    bool goes(const Way& way);
    // One step back, or all the way again.
    bool comesBack(const Way& way, const ScreenState& state);
    // Whether something else comes by an act, or by a few of them.
    bool leaves(const ScreenState& state, const std::function<void()>& act);
    void look(const Way& way);
    bool isWanted(const Button& button) const;
    void tryButton(const Way& way, const ScreenState& state, const Button& button);
    // Whether two quick taps lead where one does.
    bool ignoresSecondTap(const Way& way, const ScreenState& state, const std::string& name);
    void arrive(const Way& way, const ScreenState& state);
    void lookUnderPopup();
    void closeByButton(const ScreenState& state);
    // Somebody is to look there, if anything is left to try.
    void addWay(const Way& way);
    void letDaysPass();
    void goRounds();
    void compareWithServer();

    SharedWays& m_ways;
    SharedWays& m_silent;
    const Plan m_plan;
    const DeviceFolder m_device;
    GameServer m_server;
    Line m_line;
    PhoneOwner m_owner;
    Phone& m_phone;
    Way m_now;
    // How often he has tried to leave a state by each button.
    std::map<std::string, int> m_waysOut;
};
