/*
 * Builds the bar at the top of the coop screens in three forms: with the captain and the time
 * left, with a title, or with a quest's figures. init() makes the bar and the medals first, since
 * the other parts hang on that bar; each factory then adds what its form needs. The header keeps a
 * pointer to its screen, which it asks whether it is busy and over which it offers stamina. The
 * back button can be exchanged later without losing its action.
 */
#include "scenes/coop/CoopHeader.h"

#include <algorithm>

#include "data/coop/CoopEvent.h"
#include "data/deck/DeckManager.h"
#include "data/quest/QuestInfo.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "db/models/Period.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "sound/SoundManager.h"
#include "text/multi_quest_event_top.h"
#include "ui/coop/CoopParts.h"
#include "ui/frame/HeaderMenuStamina.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/stamina/StaminaOffer.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItem.h"
#include "ui/widgets/RZMenuItemSprite.h"

using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace text = rzresource::multi_quest_event_top;

namespace {

constexpr int kNumberFont = RZLabelAtlas::FONT_TYPE_NUMBER_14_3;
constexpr engine::Size kWindow = UtilityForKorvel::getWinSize();

const char* pictureOf(CoopHeader::Back look) {
    switch (look) {
    case CoopHeader::Back::Dissolve: return "fight_together_btn_dissolution_room.png";
    case CoopHeader::Back::Leave: return "fight_together_btn_exit_room.png";
    default: return "common_title_back_button.png";
    }
}

}  // namespace

bool CoopHeader::init(RZNormalScene& screen) {
    if (!Layer::init()) {
        return false;
    }
    m_screen = &screen;
    m_bar = safeCreateForCCSprite("fight_together_header.png");
    addChildAt(this, m_bar, {kWindow.width / 2, kWindow.height}, {0.5f, 1});
    addMedals();
    return true;
}

// The only form without a title, and so without a back button or an action for one.
CoopHeader* CoopHeader::createForTop(RZNormalScene& screen) {
    auto* header = engine::make<CoopHeader>(screen);
    header->addCaptain();
    header->addStamina(true);
    return header;
}

CoopHeader* CoopHeader::create(RZNormalScene& screen, const std::string& title,
                               std::function<void()> back) {
    auto* header = engine::make<CoopHeader>(screen);
    header->addTitle(title, std::move(back));
    header->addStamina(true);
    return header;
}

CoopHeader* CoopHeader::create(RZNormalScene& screen, const QuestInfo& quest,
                               std::function<void()> back) {
    auto* header = engine::make<CoopHeader>(screen);
    header->addTitle(quest.questTitle, std::move(back));
    engine::Node* plate = safeCreateForCCSprite("fight_together_header_battle_info.png");
    addChildAt(header->m_bar, plate, {20, 16}, {0, 1});
    header->addFigure(quest.battleNum, 98);
    header->addFigure(quest.getStamina(), 173);
    // Beside a quest the stamina is only shown: there is neither a heal button nor an area to tap.
    header->addStamina(false);
    return header;
}

// Adds a figure in a field of the quest's plate.
void CoopHeader::addFigure(int figure, float x) {
    RZLabelAtlas* const number = RZLabelAtlas::create(std::to_string(figure), kNumberFont);
    addChildAt(m_bar, number, {x, 9});
}

void CoopHeader::addTitle(const std::string& title, std::function<void()> back) {
    const engine::Rect kArea{50, 22, 160, 16};
    // The action is stored before the button is made. The button calls m_back when tapped, so
    // setBackButton() is meant for headers that have a title.
    m_back = std::move(back);
    CoopParts::addLine(m_bar, title, kArea, FontCodes::FONT_PATTERN_16);
    setBackButton(Back::Return, true);
}

void CoopHeader::addCaptain() {
    const CoopEvent& event = CoopEvent::getInstance();
    addChildAt(m_bar,
               safeCreateForCCSprite("fight_together_logo_season_" +
                                     std::to_string(event.season()->seasonCode.value()) + ".png"),
               {kWindow.width / 2, -8}, {0.5f, 1});
    addChildAt(m_bar, safeCreateForCCSprite("fight_together_label_captain.png"), {4, 46},
               {0, 0.5f});
    const DeckCharacter& captain = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT)
                                       .getActiveDeck()
                                       .getMultiBattleLeaderCharacterData();
    engine::Node* luck = safeCreateForCCSprite("fight_together_base_luck.png");
    addChildAt(m_bar, luck, {0, 15}, {0, 1});
    // Without a captain the plate for the luck stays, but empty, and no name is written.
    if (captain) {
        CoopParts::addLine(m_bar, captain->name, {4, 19, 95, 16}, FontCodes::FONT_PATTERN_12);
        CoopParts::addLuck(luck, *captain, 22, 42, 9);
    }
    // An event without an end has no time left to tell.
    if (event.isRunning() && event.season()->endAt != UtilityForDateTime::getUnsetTime()) {
        addChildAt(m_bar, safeCreateForCCSprite("fight_together_base_period.png"),
                   {kWindow.width, 15}, {1, 1});
        RZLabelTTF* const time = RZLabelTTF::createNormalFont("", RZLabelTTF::FONT_PATTERN_10);
        addChildAt(m_bar, time, {kWindow.width - 6, 7}, {1, 0.5f});
        // The end is captured as a plain number, so the text doesn't need the event any more. Once
        // it has passed, the time stays at zero: an end of 1000 at 1010 would otherwise give -10.
        LiveText::keep(time, [end = event.season()->endAt->timeStamp()] {
            const int64_t left = std::max<int64_t>(0, end - Clock::wallSeconds());
            return formatText(text::LIMIT_TIME.get(), UtilityForDateTime::timeStr(left));
        });
    }
    addChildAt(m_bar, safeCreateForCCSprite("fight_together_logo.png"),
               {kWindow.width / 2, m_bar->getContentSize().height - 4}, {0.5f, 1});
}

void CoopHeader::addMedals() {
    constexpr float kTop = 10;
    const engine::Size& size = m_bar->getContentSize();
    CoopParts::addNumber(m_bar, std::to_string(UserCurrencies::getCoopMedalQuantity()), kNumberFont,
                         size.width - 54, size.width - 6, size.height - kTop);
}

void CoopHeader::addStamina(bool canHeal) {
    const engine::Rect kArea{220, 20, 100, 20};
    m_stamina = HeaderMenuStamina::create(HEADER_NORMAL);
    m_stamina->show(UserDataManager::getInstance().createUserData());
    m_stamina->setHealButtonVisible(canHeal);
    // The stamina is a child of the header itself, while the area to tap lies on the bar.
    addChild(m_stamina, 1);
    if (canHeal) {
        // An item without a picture, so that the whole 100 by 20 field reacts and not just the
        // heal button.
        RZMenuItem* area = RZMenuItem::create([this] {
            // offerStamina() makes the same test, but here it also holds back the sound on a busy
            // screen.
            if (!m_screen->isBusy()) {
                SoundManager::playTapSE();
                offerStamina(0);
            }
        });
        area->setContentSize(kArea.size());
        area->setAnchorPoint({0, 0});
        area->setPosition(kArea.origin());
        RZMenu* menu = RZMenu::createWithItem(area);
        menu->setPosition({0, 0});
        menu->setTouchPriority(TouchPriority::TITLE);
        m_bar->addChild(menu);
    }
}

// Needs the stamina display from addStamina(). On a busy screen nothing opens, and "recovered" is
// never called.
void CoopHeader::offerStamina(int needed, std::function<void()> recovered) {
    if (m_screen->isBusy()) {
        return;
    }
    m_stamina->setHealButtonAction();
    // The display is brought up to date before the caller's function runs, so whatever that opens
    // next finds the new stamina in the header. An empty function is allowed.
    const auto refresh = [this, recovered = std::move(recovered)] {
        m_stamina->show(UserDataManager::getInstance().createUserData());
        if (recovered) {
            recovered();
        }
    };
    StaminaOffer::show(*m_screen, *m_screen->getCommonMenu(), needed,
                       {.recovered = refresh, .cancelled = [] {}});
}

void CoopHeader::setBackButton(Back look, bool isEnabled) {
    if (m_backButton) {
        // m_backButton holds the menu, not the button, so one removal takes away both.
        m_backButton->removeFromParent();
    }
    RZMenuItemSprite* button = RZMenuItemSprite::create(safeCreateForCCSprite(pictureOf(look)));
    const engine::Size size = button->getContentSize();
    button->enableTapAnimation();
    // Half the size puts the button into the bar's lower left corner, 2 lower: one of 50 by 40
    // goes to 25, 18.
    button->setPosition({size.width / 2, size.height / 2 - 2});
    // The action is looked up at the tap, so a new look keeps the old action.
    button->setCallback([this] { m_back(); });
    button->setEnabled(isEnabled);
    // Disabling stops the taps; the grey is what shows it to the player.
    if (!isEnabled) {
        UtilityForKorvel::setColorRecursive(button, {128, 128, 128});
    }
    RZMenu* menu = RZMenu::createWithItem(button);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::TITLE);
    m_bar->addChild(menu, 2);
    m_backButton = menu;
}
