/*
 * Shows what a draw has brought: chests fall, the prizes open, and then the owner's callback is
 * told. The path is fall, fallen, open or openMany, and opened; m_running counts the animations of
 * a step, and the last one to end leads to the next step. Up to ten prizes have a chest each,
 * while more are gathered by kind in a scrolled list. The show stays until the owner hands over a
 * way to close it with letClose and the player then taps or presses the back key.
 */
#include "scenes/raid/BoxShow.h"

#include <algorithm>
#include <map>
#include <random>

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/gacha/GashaDrops.h"
#include "scenes/raid/BoxPopups.h"
#include "sound/SoundManager.h"
#include "text/vinclabattle_gasha.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/vinclabattle_gasha.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using namespace rzlayout::vinclabattle_gasha;
namespace text = rzresource::vinclabattle_gasha;
using engine::Node;
using engine::Point;

namespace {

// This limits the chests that fall, and also decides between the grid and the list.
constexpr size_t kFew = 10;
constexpr float kStep = 0.1f;

// The chests of the best prizes are always among those that fall.
std::vector<int> chooseChests(const std::vector<BoxState::Content>& prizes) {
    std::vector<int> levels;
    std::ranges::transform(prizes, std::back_inserter(levels),
                           [](const auto& prize) { return prize.effectLevel.value(); });
    if (levels.size() > kFew) {
        // Sorted from the highest level down, so the cut drops the lowest ones: of the levels 2,
        // 1, 1 and nine times 0, two zeros go. Shuffling afterwards keeps the best from falling
        // first each time.
        std::ranges::stable_sort(levels, std::greater());
        levels.resize(kFew);
        std::ranges::shuffle(levels, std::minstd_rand(std::random_device()()));
    }
    return levels;
}

// Several chests fall in ways chosen at random. One alone has a fixed way: level 1 gives
// "gasha_effect_boxgasha_goldbox_single_anim.ssd", while the rainbow chest uses "near".
std::string chestFile(int level, bool isSingle) {
    constexpr const char* kWays[] = {"far", "last", "middle", "near"};
    const char* const kind = level == 2 ? "rainbowbox" : level == 1 ? "goldbox" : "woodbox";
    const char* const way = !isSingle    ? kWays[std::random_device()() % std::size(kWays)]
                            : level == 2 ? "near"
                                         : "single";
    return formatText("gasha_effect_boxgasha_%s_%s_anim.ssd", kind, way);
}

// The animation of a chest that opens, and the name in it under which createPrize hands over the
// icon of the prize. Both refer to text resources and own nothing.
struct Chest {
    const rzresource::StringResource& animation;
    const rzresource::StringResource& dummy;
};

Chest chestOf(int level) {
    return level == 2
               ? Chest{text::GASHA_RESULT_RAINBOWBOX_SSD, text::GASHA_RESULT_RAINBOWBOX_TEXTURE}
           : level == 1 ? Chest{text::GASHA_RESULT_GOLDBOX_SSD, text::GASHA_RESULT_GOLDBOX_TEXTURE}
                        : Chest{text::GASHA_RESULT_WOODBOX_SSD, text::GASHA_RESULT_WOODBOX_TEXTURE};
}

}  // namespace

BoxShow* BoxShow::create(const BoxRequests::Draw& draw, std::function<void()> opened) {
    return engine::make<BoxShow>(draw, std::move(opened));
}

bool BoxShow::init(const BoxRequests::Draw& draw, std::function<void()> opened) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_draw = draw;
    m_opened = std::move(opened);
    setTouchPriority(TouchPriority::POPUP);
    setKeyEnabled(true);
    addBlackLayer();
    // Not called directly: with no prizes the steps would run through to the owner's callback at
    // once, before create has returned the show to him.
    scheduleOnce(&BoxShow::fall, 0);
    return true;
}

// Each step starts the count at 1 for itself, adds 1 for each animation and gives its own back
// after the loop. An animation that ends during the loop thus cannot start the next step early.
// Nothing may follow the call to next, since it can lead to the deletion of this show.
void BoxShow::ended(void (BoxShow::*next)()) {
    if (--m_running == 0) {
        (this->*next)();
    }
}

// ---- the chests fall ----------------------------------------------------------------------------

void BoxShow::fall(float) {
    constexpr float kColumn = 20;
    constexpr float kLeft = -90;
    const std::vector<int> levels = chooseChests(m_draw.prizes);
    m_running = 1;
    for (size_t i = 0; i < levels.size(); ++i) {
        RZSSPlayer* chest = RZSSPlayer::create(chestFile(levels[i], levels.size() == 1), 1);
        if (!chest) {
            // A chest without an animation is left out before it is counted, so nothing waits for
            // it.
            continue;
        }
        ++m_running;
        // One chest falls in the middle. Several get random columns, as many as there are chests:
        // with five, x lies between -90 and -10, with ten between -90 and 90. Two may share a
        // column.
        const Point aside{
            levels.size() == 1
                ? 0
                : kLeft + kColumn * static_cast<float>(std::random_device()() % levels.size()),
            0};
        chest->setPosition(aside);
        addChild(chest, 1);
        // Held still until its turn; the tenth chest starts 0.9 after the first.
        chest->setSuspend(true);
        after(chest, kStep * static_cast<float>(i), [chest] {
            chest->setSuspend(false);
            chest->play();
        });
        playToEnd(chest, [this, chest](Node*) {
            chest->setVisible(false);
            ended(&BoxShow::fallen);
        });
    }
    // Gives back the step's own count. If no chest could be created, this goes straight on to the
    // prizes.
    ended(&BoxShow::fallen);
}

void BoxShow::fallen() {
    // Ten prizes still stand in the grid, eleven make a list.
    m_draw.prizes.size() > kFew ? openMany() : open();
}

// ---- and open -----------------------------------------------------------------------------------

void BoxShow::addPanel(float more) {
    addChild(GashaDrops::createBoard(RESULT_AREA, more), 2);
    // The number told is that of all pieces drawn, so it can be higher than the number of prizes
    // shown.
    const int count = static_cast<int>(m_draw.ids.size());
    addChild(
        RZLabelTTF::createWithLayout(count == 1 ? std::string(text::RESULT_SINGLE)
                                                : formatText(text::RESULT_MULTIPLE.get(), count),
                                     RESULT_TEXT),
        3);
}

// Builds a prize that opens after the given wait, and adds it to m_running. The caller has to set
// m_running to 1 beforehand and call ended once after its loop.
Node* BoxShow::createPrize(const BoxState::Content& content, float wait) {
    constexpr float kPlus = 20;
    Node* holder = Node::create();
    const Chest chest = chestOf(content.effectLevel);
    const std::string icon = BoxPopups::contentOf(content).getIconFilename();
    RZSSPlayer* player = RZSSPlayer::create(chest.animation.get(), 1, {{chest.dummy.get(), icon}});
    if (content.featured) {
        // The glitter is not counted in m_running, so it does not hold up the end of the step.
        if (RZSSPlayer* glitter = RZSSPlayer::create(text::GASHA_RESULT_FEATURED_EFFECT.get(), 0)) {
            holder->addChild(glitter, 0);
        }
    }
    Node* figures = Node::create();
    // Hidden until the chest has opened, else the figures would give the prize away.
    figures->setVisible(false);
    holder->addChild(figures, 2);
    if (content.quantity > 1) {
        auto* count = RZLabelAtlas::create(formatText("*%d", content.quantity.value()),
                                           RZLabelAtlas::FONT_TYPE_NUMBER_SKILLBOOKS);
        count->setAnchorPoint({1, 0.5f});
        count->setPosition(RESULT_COUNT_TEXT.getPoint());
        figures->addChild(count);
    }
    if (const int plus = content.getPlusValue();
        plus > 0 && content.getContentType() == REWARD_CONTENT_CHARACTER) {
        Node* label = RZCharacterIconSprite::createPlusNumberLabel(plus);
        label->setPosition({0, kPlus});
        figures->addChild(label);
    }
    // Counted for prizes without a chest animation too, which show their bare icon; the callback
    // below gives the count back.
    ++m_running;
    if (!player) {
        holder->addChild(UtilityForLayout::safeCreateForCCSprite(icon), 1);
    } else {
        holder->addChild(player, 1);
        player->setSuspend(true);
        after(player, wait, [player] {
            player->setSuspend(false);
            player->play();
        });
    }
    playToEnd(player, [this, figures](Node*) {
        figures->setVisible(true);
        ended(&BoxShow::opened);
    });
    return holder;
}

// Two rows of five.
void BoxShow::open() {
    constexpr size_t kInRow = 5;
    constexpr float kPitch = 60;
    constexpr Point kSingle{160, 270};
    // Leaves room for the line about plus points that opened adds above the prizes.
    const float lower = m_draw.hasPlusPoints ? 16 : 0;
    addPanel(lower);
    m_running = 1;
    for (size_t i = 0; i < m_draw.prizes.size(); ++i) {
        Node* prize = createPrize(m_draw.prizes[i], kStep * static_cast<float>(i));
        // The eighth prize (i = 7) is in column 2 of the second row: 120 to the right of the first
        // place and 60 below it, or 76 with plus points. A single prize has a place of its own.
        prize->setPosition(m_draw.prizes.size() == 1
                               ? kSingle
                               : RESULT_TREASUREBOX_1.getPoint() +
                                     Point{kPitch * static_cast<float>(i % kInRow),
                                           -kPitch * static_cast<float>(i / kInRow) - lower});
        addChild(prize, 3);
    }
    ended(&BoxShow::opened);
}

void BoxShow::openMany() {
    constexpr float kMore = 100;
    constexpr float kRow = 60;
    addPanel(kMore);
    std::vector<std::pair<BoxState::Content, int>> kinds;
    // Equal prizes are gathered by their id: three of one kind become one entry with the count 3.
    // That count is apart from the quantity, which createPrize shows on the prize itself.
    for (const BoxState::Content& prize : m_draw.prizes) {
        const auto kind = std::ranges::find_if(
            kinds, [&prize](const auto& one) { return one.first.serverId == prize.serverId; });
        if (kind == kinds.end()) {
            kinds.emplace_back(prize, 1);
        } else {
            ++kind->second;
        }
    }
    // The negative level puts the best chests first, and the id orders those of the same level:
    // level 2 with id 4, level 2 with id 9, then level 0 with id 3.
    std::ranges::sort(kinds, {}, [](const auto& kind) {
        return std::pair(-kind.first.effectLevel, kind.first.serverId.value());
    });
    const engine::Rect area = RESULT_AREA.getRect();
    const float width = area.width - 10;
    // With plus points the list is 16 lower, the same room that the grid leaves for their line.
    auto* list =
        lussetApp::ui::WNListView::createVertical({width, m_draw.hasPlusPoints ? 206.0f : 222.0f});
    list->setPosition({area.x + 5, area.y - kMore + 10});
    list->setTouchPriority(TouchPriority::POPUP - 1);
    m_running = 1;
    for (const auto& [content, count] : kinds) {
        Node* row = Node::create();
        row->setContentSize({width, kRow});
        const auto put = [row](Node* part, float x, float anchor) {
            part->setAnchorPoint({anchor, 0.5f});
            part->setPosition({x, kRow / 2});
            row->addChild(part);
        };
        // All rows open together, without the steps of the grid. Rows further down may be out of
        // sight at that time.
        Node* prize = createPrize(content, 0);
        prize->setPosition({42, kRow / 2});
        row->addChild(prize);
        // The name starts at 82 and ends 64 before the right edge, which leaves the count its
        // room.
        RZSlideText* name = RZSlideText::create(BoxPopups::contentOf(content).getName(),
                                                {.width = static_cast<int>(width) - 146,
                                                 .height = static_cast<int>(kRow),
                                                 .pattern = FontCodes::FONT_PATTERN_12});
        name->startInnerScheduler();
        put(name, 82, 0);
        put(RZLabelTTF::createNormalFont(formatText(text::GASHA_RESULT_COUNT_FORMAT.get(), count),
                                         FontCodes::FONT_PATTERN_12),
            width - 20, 1);
        list->addItem(row);
    }
    addChild(list, 3);
    UtilityForList::addVerticalScrollBar(this, list);
    ended(&BoxShow::opened);
}

void BoxShow::opened() {
    // Told only now, when the prizes are open, since it would reveal earlier what is among them.
    if (m_draw.hasPlusPoints) {
        constexpr Point kPlace{158, 326};
        RZSlideText* line = RZSlideText::create(text::GASHA_RESULT_ATTENTION_COTTON_CANDY,
                                                {.width = 290,
                                                 .height = 10,
                                                 .pattern = FontCodes::FONT_PATTERN_11,
                                                 .color = FontCodes::FONT_COLOR_RED});
        line->setAnchorPoint({0.5f, 0.5f});
        line->setPosition(kPlace);
        line->startInnerScheduler();
        addChild(line, 4);
    }
    // The call may delete this show.
    const auto opened = m_opened;
    // Called through the local copy, because m_opened would be destroyed together with the show
    // while it still runs. No member may be used after this.
    opened();
}

// ---- its end ------------------------------------------------------------------------------------

void BoxShow::letClose(std::function<void()> close) {
    // Until this is set, taps and the back key close nothing, so the show cannot be left before
    // its owner allows it. The button added here is only a picture; tapped does the closing.
    m_close = std::move(close);
    addChild(UtilityForLayout::createSpriteFromRZLayout(CLOSE_BUTTON), 5);
}

void BoxShow::tapped() {
    // Taken out before the call, so a second tap finds nothing to run, and the function stays
    // alive in the local even if it deletes this show.
    if (const auto close = std::exchange(m_close, {})) {
        SoundManager::playTapSE();
        close();
    }
}

void BoxShow::keyBackClicked() {
    // The key counts as handled even while there is nothing to close yet.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    tapped();
}
