/*
 * Shows what an expedition brought: a film with the points won, and words telling whether it was
 * completed or broken off. open() either adds this layer or, if the result carries a message,
 * shows just a notice. A tap, the back key or the end of the chest's film leads to goOn(), which
 * removes the layer, shows the rewards and then calls the function that clears the result and
 * tells the caller.
 */
#include "scenes/boardgame/BoardExpeditionResult.h"

#include "data/boardgame/BoardExpedition.h"
#include "db/models/user/MapGameSettings.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardGifts.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/mapgame_auto_voyage_result.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::mapgame_auto_voyage_result;

void BoardExpeditionResult::open(RZNormalScene& screen, const std::function<void()>& done) {
    auto& expedition = BoardExpedition::getInstance();
    MapGameSettings::setDoingAutoVoyageDoneAnim(true);
    // Clearing has to come last, since goOn() still reads the rewards from the same result. It
    // comes before done(), so that whatever the caller builds no longer finds the old one.
    const auto end = [done] {
        BoardExpedition::getInstance().clearResult();
        done();
    };
    if (!expedition.getMessage().empty()) {
        screen.popups().showNotice(expedition.getMessage(), end);
        return;
    }
    screen.popups().add(engine::make<BoardExpeditionResult>(screen, end));
}

bool BoardExpeditionResult::init(RZNormalScene& screen, std::function<void()> done) {
    constexpr float kLeastTime = 1;
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_done = std::move(done);
    setTouchPriority(TouchPriority::POPUP);
    addBlackLayer();
    addPoints();
    addWords();
    // Taps are ignored for the first second, so that one meant for the screen before does not
    // close the result unseen.
    after(this, kLeastTime, [this] { m_isTappable = true; });
    return true;
}

void BoardExpeditionResult::addPoints() {
    constexpr float kDigit = 17;
    constexpr float kSixDigits = 102;
    RZSSTextureChangeData digits;
    std::string place;
    // Takes the digits from the last to the first, and the name of the place grows by a "0" for
    // each. For 305 points, "0" gets 5, "00" gets 0 and "000" gets 3. With 0 points the loop does
    // not run and no texture is replaced.
    for (int64_t rest = BoardExpedition::getInstance().getPoints(); rest > 0; rest /= 10) {
        place += "0";
        digits.emplace_back("mapgame_expedition_treasurepoint_numbers_" + place + ".png",
                            formatText("mapbattle_expedition_treasurepoint_numbers_%d.png",
                                       static_cast<int>(rest % 10)));
    }
    const engine::Point middle = UtilityForKorvel::getGameWindowCenter();
    if (RZSSPlayer* const front =
            RZSSPlayer::create("mapgame_expedition_treasurepoint_front.ssd", 1, digits)) {
        // Shifts the film left by 17 for each digit short of six: 305 has three, so 51 - 102 gives
        // -51, and six digits give 0.
        front->setPosition(
            middle + engine::Point{kDigit * static_cast<float>(place.size()) - kSixDigits, 0});
        addChild(front, 2);
    }
    // The chest stays until the screen goes on.
    if (RZSSPlayer* const chest =
            RZSSPlayer::create("mapgame_expedition_treasurepoint_back.ssd", 1)) {
        chest->setPosition(middle);
        // The layer goes on by itself when this film ends. If the film can't be created, it waits
        // for the player.
        chest->setCallbackForEndOfAnimation([this](Node*) { goOn(); });
        addChild(chest, 1);
    }
}

void BoardExpeditionResult::addWords() {
    engine::ColorLayer* const band = engine::ColorLayer::create({255, 255, 255, 128});
    band->setContentSize(BASE_WHITE.getRect().size());
    band->setPosition(BASE_WHITE.getPoint());
    addChild(band, 3);
    const auto add = [band](const rzlayout::Layout& layout) {
        engine::Sprite* const word = UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
        word->setPosition(layout.getPoint());
        band->addChild(word);
    };
    const int stamina = BoardExpedition::getInstance().getStaminaBack();
    // Stamina comes back only from a voyage that was broken off, so less than 1 selects the words
    // for a completed one.
    if (stamina < 1) {
        add(MSG_DONE);
        return;
    }
    add(MSG_INTERRUPTION);
    add(PT_PREFIX);
    add(PT_SUFFIX);
    RZLabelAtlas* const number = RZLabelAtlas::create(
        std::to_string(stamina), RZLabelAtlas::FONT_TYPE_MAPGAME_EXPEDITION_40);
    number->setAnchorPoint({0.5f, 0.5f});
    number->setPosition(PT.getPoint());
    band->addChild(number);
}

void BoardExpeditionResult::ccTouchEnded(engine::Touch*) {
    if (m_isTappable) {
        goOn();
    }
}

void BoardExpeditionResult::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    goOn();
}

void BoardExpeditionResult::goOn() {
    // Several events can lead here, such as a tap and the end of the film. An empty m_done shows
    // that the first has already been served, so the rewards are not shown twice.
    if (!m_done) {
        return;
    }
    // Removal may drop the last reference to this layer, so it is kept alive until the method
    // returns. The screen and the callback are moved to locals for the same reason, and the
    // exchange also empties m_done.
    const engine::Ref<Node> kept(this);
    RZNormalScene& screen = *m_screen;
    const auto done = std::exchange(m_done, nullptr);
    removeFromParent();
    BoardGifts::showOfGoals(screen, BoardExpedition::getInstance().getRewards(), done);
}
