/*
 * Shows the levels of a voyage quest under three tabs and lets the player choose how far up to go.
 * Nothing is changed in place: a choice or a change of tab makes build throw away all children and
 * create them anew. What must outlast that is kept in members: the quest, the chosen index and how
 * far the list was scrolled. The rewards and the action of the third tab come from the caller
 * through Others.
 */
#include "scenes/world/VoyageLevels.h"

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/worldmap.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/world_map_voyage.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/voyage/VoyageLevelRow.h"

using engine::Node;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr float kPlate = 30;
constexpr float kTabs = 34;
constexpr float kGain = 20;
constexpr engine::Size kSize{VoyageLevels::LIST.width,
                             kPlate + kTabs + VoyageLevels::LIST.height + kGain};

Node* createLevelPlate(int difficulty, int level, int highest) {
    Sprite* const plate = safeCreateForCCSprite("grandvoyage_base_difficulty_l.png");
    const engine::Size size = plate->getContentSize();
    RZSlideText* const stars = RZSlideText::create(
        formatText(rzresource::worldmap::AREA_DIFFICULT_RANGE_OR_MORE.get(), difficulty),
        rzlayout::world_map_voyage::QUEST_MISSION_DIFFICULTY);
    stars->startInnerScheduler();
    UtilityForKorvel::addChildAt(plate, stars, {104, size.height / 2}, {1, 0.5F});
    // Only digits that were really made can be coloured.
    if (RZLabelAtlas* const digits = addNumber(*plate, formatText("%d/%d", level, highest),
                                               RZLabelAtlas::FONT_TYPE_NUMBER_20,
                                               {size.width - 10, size.height / 2}, {1, 0.5F})) {
        digits->setColor(RZLabelTTF::getColorFromPattern(VoyageLevelRow::colorOf(level)));
    }
    return plate;
}

// What clearing the levels up to the chosen one brings.
Node* createGain(const VoyageQuest& quest, size_t chosen) {
    // Points still to be gained come first. Without any, a complete quest gets its own badge and
    // an unfinished one gets null, which build has to test.
    const int points = quest.getPointsUpTo(chosen);
    if (points <= 0) {
        return quest.isComplete() ? safeCreateForCCSprite("grandvoyage_badge_complete_wheel.png")
                                  : nullptr;
    }
    Sprite* const badge = safeCreateForCCSprite("grandvoyage_badge_get_wheel.png");
    const float end = rzlayout::world_map_voyage::VOYAGE_QUEST_MISSION_POINT_POS.getPoint().x;
    addNumber(*badge, std::to_string(points), RZLabelAtlas::FONT_TYPE_NUMBER_12_2,
              {end, badge->getContentSize().height / 2}, {1, 0.5F});
    return badge;
}

}  // namespace

VoyageLevels* VoyageLevels::create(const VoyageQuest& quest, size_t chosen, Others others) {
    return engine::make<VoyageLevels>(quest, chosen, std::move(others));
}

bool VoyageLevels::init(const VoyageQuest& quest, size_t chosen, Others others) {
    setContentSize(kSize);
    m_quest = quest;
    m_chosen = chosen;
    m_others = std::move(others);
    build(Tab::Missions);
    return true;
}

void VoyageLevels::build(Tab tab) {
    removeAllChildren();
    // The view went with the children. It stays null on the rewards tab, as only createList sets
    // it.
    m_view = nullptr;
    const float middle = kSize.width / 2;
    // Reads the last level as the highest, so the quest needs at least one level, with the levels
    // in rising order.
    UtilityForKorvel::addChildAt(
        this, createLevelPlate(m_quest.difficulty, getLevel(), m_quest.levels.back().level),
        {middle, kSize.height}, {0.5F, 1});
    // The tabs' middle lies below the plate and half a row: 30 + 17 = 47 under the top edge.
    addTabs(tab, kSize.height - kPlate - kTabs / 2);
    UtilityForKorvel::addChildAt(this,
                                 tab == Tab::Rewards ? m_others.createRewards() : createList(),
                                 {middle, kGain}, {0.5F, 0});
    if (Node* const gain = createGain(m_quest, m_chosen)) {
        // Above the way on.
        UtilityForKorvel::addChildAt(this, gain, {kSize.width / 3, 0}, {0.5F, 0});
    }
}

void VoyageLevels::addTabs(Tab tab, float height) {
    const auto open = [this](Tab next) {
        return [this, next] {
            // Must come before build, which removes the view. On the rewards tab there is no view,
            // and the place saved on leaving the list is kept.
            m_place = m_view ? m_view->getScrollPerY() : m_place;
            build(next);
        };
    };
    // The order gives the number in the file names, 01 to 03. The third is never on: it only calls
    // inform and leaves the tab as it is.
    const struct {
        bool isOn;
        std::function<void()> tap;
    } tabs[] = {{tab == Tab::Missions, open(Tab::Missions)},
                {tab == Tab::Rewards, open(Tab::Rewards)},
                {false, m_others.inform}};
    constexpr float kGap = 3;
    for (int i = 0; i < 3; ++i) {
        const std::string file =
            formatText(tabs[i].isOn ? "grandvoyage_btn_tab_mission_%02d.png"
                                    : "grandvoyage_btn_tab_mission_%02d_off.png",
                       i + 1);
        // This sprite is made only to be measured. With a width of 100 and the gap of 3, the tabs
        // stand at -103, 0 and 103 from the middle.
        const float width = safeCreateForCCSprite(file)->getContentSize().width + kGap;
        const engine::Point place{kSize.width / 2 + static_cast<float>(i - 1) * width, height};
        if (tabs[i].isOn) {
            addPicture(*this, file, place);
        } else {
            addPictureButton(
                *this, file, place, 0,
                [tap = tabs[i].tap] {
                    SoundManager::playTapSE();
                    tap();
                },
                ScreenPopups::BUTTON_PRIORITY);
        }
    }
}

Node* VoyageLevels::createList() {
    InfoColumn column(VoyageLevelRow::SIZE.width);
    std::vector<ScrolledTaps::Area> taps;
    // With index 2 chosen out of five levels, row 0 is First, rows 1 and 2 are Chosen, and rows 3
    // and 4 are Offered.
    for (size_t i = 0; i < m_quest.levels.size(); ++i) {
        // Whoever chooses one has those below it, too.
        VoyageLevelRow* const row = VoyageLevelRow::create(
            m_quest.levels[i], i == 0          ? VoyageLevelRow::Use::First
                               : i <= m_chosen ? VoyageLevelRow::Use::Chosen
                                               : VoyageLevelRow::Use::Offered);
        row->setAnchorPoint({0.5F, 0.5F});
        column.addNode(row, 0);
        if (Node* const button = row->getButton()) {
            // A tap on a chosen row gives it up with those above it; a tap on an offered one takes
            // all up to it. With index 2 chosen, row 1 leads to 0 and row 4 to 4. This relies on
            // the first row having no button, since 0 - 1 would wrap around in size_t.
            taps.push_back({button, [this, next = i <= m_chosen ? i - 1 : i] { choose(next); }});
        }
    }
    Node* const ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, LIST);
    // build places the list by the middle of its lower edge, which takes effect only if the layer
    // heeds its anchor.
    ground->setAnchorIgnored(false);
    Node* const rows = column.build();
    // A short list gets a view no higher than its rows, set against the top: rows of 120 in a list
    // of 200 start at a height of 80.
    const engine::Size size{rows->getContentSize().width,
                            std::min(rows->getContentSize().height, LIST.height)};
    m_view = UtilityForScroll::createScrollView(size, rows);
    m_view->setAnchorPoint({0, 0});
    m_view->setPosition({(LIST.width - size.width) / 2, LIST.height - size.height});
    m_view->setTouchPriority(ScreenPopups::BUTTON_PRIORITY);
    // Brings the list back to where it was, or each choice would make it jump.
    m_view->setScrollPerY(m_place);
    ground->addChild(m_view);
    UtilityForList::addVerticalScrollBar(ground, m_view, 0, {.rightInset = 0});
    ScrolledTaps::addTo(*m_view, std::move(taps));
    return ground;
}

void VoyageLevels::choose(size_t level) {
    SoundManager::playTapSE();
    m_chosen = level;
    // Only rows of the list lead here, so the view exists; it has to be read before build removes
    // it.
    m_place = m_view->getScrollPerY();
    build(Tab::Missions);
}
