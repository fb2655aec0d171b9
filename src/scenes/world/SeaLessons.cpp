/*
 * Puts together the steps of two lessons and hands them to Lesson::show, with what follows the
 * last step. A step holds words and an arrow, and functions that find its button or carry out its
 * act, which reports back through done. The first lesson goes from the compass to an island and on
 * to the panel that opens there; the second ends at the dockyard. The functions hold screen and
 * compass by reference, so both must outlive the lesson.
 */
#include "scenes/world/SeaLessons.h"

#include "db/models/user/TutorialModel.h"
#include "scenes/world/AreaPanel.h"
#include "scenes/world/SeaCompass.h"
#include "text/tutorial.h"
#include "text/tutorial_dockyard.h"
#include "ui/animation/After.h"
#include "ui/frame/FooterWindPin.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/tutorial.h"
#include "ui/scene/MapGoal.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

// What awaits him on the island, and the way there.
void teachPanel(RZNormalScene& screen) {
    using namespace rzresource::tutorial;
    // Without an open panel there is nothing to point at, and this part is left out.
    const RZPopupWindow* const panel = LessonTargets::findBelow<RZPopupWindow>(screen);
    if (!panel) {
        return;
    }
    LessonStep rewards{.words = {TUTORIAL_AREA_CLEAR_REWARD}, .mask = nullptr};
    // If the panel shows no rewards, the words come without an arrow. Otherwise the place comes
    // from the panel, and only angle and distance from the layout.
    if (const auto place = AreaPanel::findRewards(*panel)) {
        const LessonArrow look(TUTORIAL_AREA_CLEAR_REWARD_ARROW);
        rewards.arrow = LessonArrow(*place, look.angle, look.distance);
    }
    // The panel is as high as what it tells.
    LessonArrow atOk(TUTORIAL_AREA_INFO_OK_ARROW);
    atOk.place.reset();
    Lesson::show(screen, {rewards, {.mask = nullptr, .arrow = atOk, .button = [panel] {
                                        return panel->getButtonByTag(AreaPanel::OK);
                                    }}});
}

}  // namespace

void SeaLessons::teachCompass(RZNormalScene& screen, SeaCompass& compass,
                              const std::function<void()>& choose) {
    using namespace rzresource::tutorial;
    // Reports done only after half a second, because the next step looks for an island in the list
    // that opens here.
    const auto open = [&compass](const std::function<void(bool)>& done) {
        constexpr float kUntilListStands = 0.5f;
        compass.open();
        after(&compass, kUntilListStands, [done] { done(true); });
    };
    // By its name alone nobody finds it.
    const LessonArrow arrow = LessonArrow::atButton(rzlayout::tutorial::GOTO_REINFORCE_ARROW);
    Lesson::show(screen,
                 {{.words = {WORLDMAP_TUTORIAL_WINDPIN_OPEN},
                   .arrow = arrow,
                   .lifted = {[&compass] { return &compass.pin(); }},
                   .button = [&compass] { return compass.getButton(); },
                   .act = open},
                  {.words = {WORLDMAP_TUTORIAL_WINDPIN_TAP_AREA_1},
                   .arrow = arrow,
                   .button = [&compass] { return compass.findIsland(MapGoal::DEFAULT_AREA_ID); },
                   .act =
                       [choose](const std::function<void(bool)>& done) {
                           // Before done, since done ends the last step and teachPanel then looks
                           // for the panel that this call brings up.
                           choose();
                           done(true);
                       }}},
                 [&screen] { teachPanel(screen); });
}

void SeaLessons::showNewShip(RZNormalScene& screen) {
    using namespace rzresource::tutorial_dockyard;
    std::vector<LessonStep> steps{{.words = {BRIGHTSAIL_START}}};
    // Whoever has finished the ship tutorial gets only the first words. Both ways end in the
    // dockyard, as leaving is left to the last function and not to the button's act.
    if (!TutorialModel::getRow().isShipTutorialEnd) {
        steps.push_back({.words = {BRIGHTSAIL_TO_DOCKYARD}});
        FooterMenu& footer = screen.getCommonMenu()->getFooter();
        steps.push_back({.words = {BRIGHTSAIL_WAIT_PUSH},
                         .arrow = rzlayout::tutorial::GOTO_REINFORCE_ARROW,
                         .button = [&footer] { return footer.getButton(FOOTER_MENU_CHARACTER); },
                         .act = [](const std::function<void(bool)>& done) { done(true); }});
    }
    Lesson::show(screen, std::move(steps), [&screen] { WaysOut::leave(screen, WayOut::Dockyard); });
}
