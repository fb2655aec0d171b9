/*
 * Builds the icon and the information plate that stand for a quest or a boss in the raid's strip.
 * createRaidPlate picks the frame, then lets the add functions put title, cost, level, health and
 * buttons on a Plate, which turns the tables' screen positions into positions on its node. Whether
 * the entry has a boss decides which functions run; those for bosses read entry.boss without
 * checking it. The nodes are built once from the entry and state given, and only the time left of
 * a call for help renews itself afterwards.
 */
#include "scenes/raid/RaidPlate.h"

#include <algorithm>

#include "data/user/HeldTickets.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/BossSigns.h"
#include "text/vinclabattle_areaselect.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/area_map.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForVinclaBattle.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::vinclabattle_areaselect;
namespace text = rzresource::vinclabattle_areaselect;
using engine::Node;
using engine::Point;
using rzlayout::Layout;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// Marks the rewards and the number of rounds.
constexpr engine::Color3 kYellow{250, 255, 60};
// Tints the turbo button and its count when the button isn't On.
constexpr engine::Color3 kGrey{166, 166, 166};
// The buttons hear touches before the strip below them.
constexpr int kButtonPriority = -110;

// Its parts stand where the tables have them on the screen.
class Plate {
public:
    // The node has no place of its own yet; whoever receives it through node() positions it.
    Plate() : m_node(Node::create()) {}
    Node* node() const { return m_node; }

    // Takes a place on the screen and subtracts the plate's own. With the plate at (160, 300), a
    // part meant for (170, 310) gets (10, 10). Places that are already relative must not come
    // through here.
    void add(Node* part, const Point& place, int zOrder = 0) {
        part->setPosition(place - raidPlatePlace());
        m_node->addChild(part, zOrder);
    }
    void addPicture(const Layout& layout, int zOrder = 0) {
        add(safeCreateForCCSprite(layout.getFilename()), layout.getCenterPoint(), zOrder);
    }
    // Anchored at its lower left corner and shrunk if it would pass x = 316 on the screen: a text
    // starting at 200 has 116 left. The limit is in screen units, so it is compared with the
    // layout's point before the plate's place is taken off.
    void addText(const std::string& line, const Layout& layout,
                 const engine::Color3& color = {255, 255, 255}) {
        constexpr float kRight = 316;
        RZLabelTTF* label = RZLabelTTF::createNormalFont(line, layout.getFontPattern());
        label->setColor(color);
        label->setAnchorPoint({0, 0});
        label->scaleToFitWidth(kRight - layout.getPoint().x);
        add(label, layout.getPoint(), 1);
    }
    void addTitle(const std::string& line, const Layout& layout) {
        // The slide text gets the plate's place and the layout together, so it is added directly
        // and not through add, which would need a position of its own.
        RZSlideText* slide = RZSlideText::create(line, layout, raidPlatePlace());
        slide->startInnerScheduler();
        m_node->addChild(slide, 1);
    }
    // Wraps a single picture in a menu of its own. The menu sits at the plate's origin, so the
    // item's position counts from there, and its depth of 3 puts it over pictures and texts.
    void addButton(const std::string& picture, const Point& place, std::function<void()> tap,
                   const engine::Color3& color = {255, 255, 255}) {
        engine::Sprite* sprite = safeCreateForCCSprite(picture);
        sprite->setColor(color);
        auto* item = RZMenuItemSprite::create(sprite);
        item->enableTapAnimation();
        item->setCallback(std::move(tap));
        item->setPosition(place - raidPlatePlace());
        RZMenu* menu = RZMenu::createWithItem(item);
        menu->setPosition({0, 0});
        menu->setTouchPriority(kButtonPriority);
        m_node->addChild(menu, 3);
    }

private:
    Node* m_node;
};

// The plate of a quest without a boss: title, stamina needed, and a sign for whether it is among
// the quests that can be skipped.
void addNormal(Plate& plate, const RaidEntry& entry, const RaidState& state) {
    plate.addTitle(entry.quest.questTitle, QUESTINFO_TITLE_TEXT);
    plate.addText(
        formatText(text::QUEST_REQUIRED_NUM.get(), entry.row.requiredVinclaStamina.value()),
        QUESTINFO_REQUIRED_NUM);
    plate.addPicture(
        state.skippable.contains(entry.quest.questId) ? QUESTINFO_LOOP_ON : QUESTINFO_LOOP_OFF, 1);
}

void addCost(Plate& plate, const RaidEntry& entry, const RaidState& state) {
    // A super boss is paid for with other tickets than a usual boss, so number and coin picture
    // both depend on this.
    const bool isSuper = entry.isSuperBoss();
    plate.addText(formatText(text::BOSS_REQUIRED_NUM.get(),
                             isSuper ? entry.row.requiredVinclaSuperBossTicket.value()
                                     : entry.row.requiredVinclaBossTicket.value()),
                  BOSSINFO_REQUIRED_NUM);
    plate.addText(text::BOSS_REQUIRED, BOSSINFO_REQUIRED);
    plate.addPicture(isSuper ? BOSSINFO_REQUIRED_SUPER_COIN : BOSSINFO_REQUIRED_COIN_V2);
    // Super coins are promised only where the raid has a super boss to spend them on, and not on
    // the super boss itself.
    if (!isSuper && hasSuperBoss(state)) {
        plate.addText(formatText(text::BOSS_REWARD_SUPER_COIN_NUM.get(),
                                 entry.boss->rewardSuperBossTicketCount),
                      BOSSINFO_REWARD_NUM, kYellow);
        plate.addText(text::BOSS_REWARD_SUPER_COIN, BOSSINFO_REWARD, kYellow);
        plate.addPicture(BOSSINFO_REWARD_SUPER_COIN);
    }
}

void addLevel(Plate& plate, const RaidEntry& entry) {
    // Levels added by turbos change the look of the sign and digits. A super boss keeps the plain
    // look even with additional levels.
    const bool isRaised = entry.boss->additionalLevel > 0 && !entry.isSuperBoss();
    // Sign and number are both set out from this point, so they move together.
    const Point place = BOSSINFO_LEVEL.getPoint() + Point{10, 0};
    plate.add(safeCreateForCCSprite(isRaised ? "vinclabattle_turbo_num_lv_on.png"
                                             : "vinclabattle_turbo_num_lv_off.png"),
              place + Point{0, 6}, 1);
    plate.add(BossSigns::createLevel(entry.boss->level, isRaised, false), place + Point{14, -7}, 1);
}

void addHealth(Plate& plate, const RaidEntry& entry) {
    const Quest::RaidBoss& boss = *entry.boss;
    plate.addPicture(entry.isSuperBoss() ? BOSSINFO_HP_GAUGE_BASE_SUPER : BOSSINFO_HP_GAUGE_BASE);
    const int emblem = entry.row.bossTrademark;
    // The gauge is drawn only for an emblem above 0; its base and the number stay in either case.
    if (emblem > 0) {
        plate.add(BossSigns::createGauge(boss, emblem), BOSSINFO_HP_GAUGE.getPoint(), 1);
    }
    // There may be no sign for this boss, and then nothing is added.
    if (Node* sign = BossSigns::createEmblem(boss, emblem)) {
        plate.add(sign, BOSSINFO_TRADEMARK.getCenterPoint(), 2);
    }
    auto* number = RZLabelAtlas::create(BossSigns::healthText(boss),
                                        RZLabelAtlas::FONT_TYPE_HITPOINT_TRILLION_NUM);
    // Anchored at the lower right, so a longer number grows to the left.
    number->setAnchorPoint({1, 0});
    plate.add(number, BOSSINFO_HP.getPoint(), 1);
}

void addTurbo(Plate& plate, const RaidEntry& entry, const RaidState& state,
              const RaidPlateTaps& taps) {
    constexpr Point kButton{242, 68};
    constexpr Point kCount{247, 57};
    constexpr int64_t kMostShown = 999;
    // The real number goes to judgeTurbo; only the label below is capped.
    const int64_t owned = HeldTickets::raidLevelUps().count();
    const TurboButton button = judgeTurbo(entry, state, owned);
    if (button == TurboButton::Hidden) {
        return;
    }
    const Point corner = SELECTINFO_LAYER_BASE.getPoint();
    const engine::Color3 color = button == TurboButton::On ? engine::Color3{255, 255, 255} : kGrey;
    // The button takes taps in grey too, and pressTurbo has to decide what they do. Entry and
    // function are copied into the callback, because the references given here don't outlast the
    // call.
    plate.addButton(
        button == TurboButton::InUse ? "vinclabattle_turbo_btn_use.png"
                                     : "vinclabattle_turbo_btn_on.png",
        corner + kButton, [entry, tap = taps.pressTurbo] { tap(entry); }, color);
    // The number is capped before it is narrowed to int and is padded to three places: 7 becomes
    // two blanks and a 7, and 1200 becomes 999.
    auto* count =
        RZLabelAtlas::create(formatText("%3d", static_cast<int>(std::min(owned, kMostShown))),
                             RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S, color);
    // One above the button's 3, or the button would cover it.
    plate.add(count, corner + kCount, 4);
}

// Shows the time left until the call for help ends. The end is copied into the function that makes
// the text, so the label can be renewed long after this call.
void addCall(Plate& plate, int64_t end) {
    engine::Sprite* badge = safeCreateForCCSprite(BOSSINFO_RESCUE.getFilename());
    const auto ask = [end] { return UtilityForVinclaBattle::makeRemainingRescueTimeStr(end); };
    auto* time = RZLabelAtlas::create(ask(), RZLabelAtlas::FONT_TYPE_GACHA_TIME_NOMAL_B);
    // Counted from the badge, not from the screen, since the label is the badge's child. That is
    // why it doesn't go through add.
    time->setPosition(BOSSINFO_RESCUE_REMAINING_TIME_LABEL.getPoint());
    badge->addChild(time);
    // The same function makes the first text and the later ones, so they can't differ in form.
    LiveText::keep(time, ask);
    plate.add(badge, BOSSINFO_RESCUE.getCenterPoint(), 2);
}

// The offset counts from the icon's middle, so (0, -25) is straight below it.
void addMark(engine::Sprite* icon, const Layout& mark, const Point& offset = {}) {
    UtilityForKorvel::addChildAt(
        icon, safeCreateForCCSprite(mark.getFilename()),
        Point{icon->getContentSize().width / 2, icon->getContentSize().height / 2} + offset);
}

}  // namespace

// The one origin for all parts of a plate. Whoever sets the plate in the strip needs the same
// point for the parts to end up where the tables have them.
Point raidPlatePlace() {
    return rzlayout::area_map::QUESTINFO_CENTER_POS.getPoint();
}

Node* createRaidIcon(const RaidEntry& entry) {
    constexpr Point kBelow{0, -25};
    // The number has at least two digits: colour 3 gives "vinclabattle_info_box_03.png".
    engine::Sprite* icon = safeCreateForCCSprite(
        formatText("vinclabattle_info_box_%02d.png", entry.quest.iconColorId));
    // A boss counts as new at level 1, a quest by its own flag. The mark for cleared quests uses
    // the same spot, so it comes second and is never set on a boss.
    if (entry.boss ? entry.boss->level == 1 : entry.quest.isNew) {
        addMark(icon, QUESTICON_NEW_MARK, kBelow);
    } else if (!entry.boss && entry.quest.isClear()) {
        addMark(icon, QUESTICON_CLEAR_MARK, kBelow);
    }
    // Independent of the marks above, so an icon can carry both.
    if (entry.quest.canReceiveJewel) {
        addMark(icon, QUESTICON_JEWEL, {18, 20});
    }
    return icon;
}

Node* createRaidPlate(const RaidEntry& entry, const RaidState& state, const RaidPlateTaps* taps) {
    Plate plate;
    // The boss is checked before isSuperBoss is asked.
    plate.addPicture(entry.boss && entry.isSuperBoss() ? SELECTINFO_LAYER_FRAME_SUPER
                                                       : SELECTINFO_LAYER_FRAME);
    if (entry.boss) {
        plate.addTitle(entry.quest.questTitle, QUESTINFO_TITLE_TEXT2);
        addCost(plate, entry, state);
        addLevel(plate, entry);
        addHealth(plate, entry);
        // 0 or less means that no call for help is running.
        if (entry.boss->requestExpiredAt > 0) {
            addCall(plate, entry.boss->requestExpiredAt);
        }
    } else {
        addNormal(plate, entry, state);
    }
    plate.addText(formatText(text::ROUND.get(), entry.quest.battleNum), QUESTINFO_ROUND_TEXT,
                  kYellow);
    if (entry.quest.canReceiveJewel) {
        plate.addPicture(QUESTINFO_JEWEL, 1);
    }
    // The pointer is needed only during this call, as the buttons keep copies of the functions.
    if (taps) {
        plate.addButton(QUEST_INFO_BUTTON.getFilename(), QUEST_INFO_BUTTON.getCenterPoint(),
                        [entry, tap = taps->showInformation] { tap(entry); });
        if (entry.boss) {
            addTurbo(plate, entry, state, *taps);
        }
    }
    return plate.node();
}
