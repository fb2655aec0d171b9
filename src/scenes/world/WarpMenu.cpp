/*
 * Shows titles with their islands as a scrolling list of three columns over a darkened screen, and
 * reports the island that is tapped. init() measures from the top down and places the parts once
 * the whole height is known, and update() then fades those near the lower edge. The back key and a
 * tap reach close() through dismiss(), which adds the sound; m_isClosing lets the closing run just
 * once. On leaving, the scroll place goes to the static s_place, from which the next menu starts.
 */
#include "scenes/world/WarpMenu.h"

#include <algorithm>

#include "data/tutorial/TutorialProgress.h"
#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/worldmap.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/world_map_pop.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/util/UtilityForScene.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
namespace layout = rzlayout::world_map_pop;

namespace {

const engine::Rect kView{14, 148, 291, 280};
// Three columns of 97 fill the view's width of 291 exactly, so a change to the width, the columns
// or the view touches the other two.
constexpr engine::Size kCell{97, 75};
constexpr int kColumns = 3;
constexpr float kGap = 10;
// Out of 255: darken() multiplies colours by 94 / 255, about 0.37.
constexpr uint8_t kLocked = 94;
// Tag by which update() knows the parts it has dimmed. The tags of the content's children are
// therefore taken and can't serve another use.
constexpr int kFaded = 1;
constexpr float kDimming = 0.812F;

void darken(Node* node) {
    UtilityForKorvel::multiplicationColorRecursive(node, kLocked / 255.0F);
}

}  // namespace

WarpMenu* WarpMenu::create(const std::vector<WarpTitle>& list, Events events) {
    return engine::make<WarpMenu>(list, std::move(events));
}

bool WarpMenu::init(const std::vector<WarpTitle>& list, Events events) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_events = std::move(events);
    // The footer still hears touches below the list.
    setTouchPriority(TouchPriority::TITLE);
    m_ground = UtilityForScene::createBlackBackground(kDimming);
    addChild(m_ground);

    float height = 0;
    // Places are kept until the total height is known, since the content counts y from its foot. A
    // heading 40 high has its middle at 30 and ends at 50; a row of cells below ends at 135 with
    // its middle at 97.5. The content is then 145 high, and the heading goes to 145 - 30 = 115.
    std::vector<std::pair<Node*, Point>> places;  // y from the top
    std::vector<ScrolledTaps::Area> taps;
    for (const WarpTitle& title : list) {
        Sprite* const heading = safeCreateForCCSprite(title.picture);
        const float half = heading->getContentSize().height / 2;
        places.push_back({heading, {heading->getContentSize().width / 2, height + kGap + half}});
        height += kGap + 2 * half;
        if (!title.isOpen()) {
            darken(heading);
        }
        for (size_t i = 0; i < title.cells.size(); ++i) {
            const WarpCell& island = title.cells[i];
            // Only the first cell of a row adds height. With four cells that happens at indices 0
            // and 3, and the fourth is back at x = 48.5. A title without cells adds just its
            // heading.
            if (i % kColumns == 0) {
                height += kGap + kCell.height;
            }
            Node* const cell = createCell(island);
            // If an area comes twice, emplace keeps the first cell, and findCell() returns that
            // one.
            m_cells.emplace(island.areaId, cell);
            places.push_back({cell,
                              {kCell.width * (static_cast<float>(i % kColumns) + 0.5F),
                               height - kCell.height / 2}});
            if (island.isOpen) {
                // The island is copied, as the list belongs to the caller and may be gone by the
                // tap. Taps during the fade-out are dropped, so no journey starts from a menu that
                // is closing.
                taps.push_back({cell, [this, island, cell] {
                                    if (!m_isClosing) {
                                        SoundManager::playTapSE();
                                        UIAnimation::buttonPushAction(cell);
                                        m_events.chosen(island);
                                    }
                                }});
            }
        }
    }
    Node* const content = Node::create();
    content->setContentSize({kView.width, height + kGap});
    for (const auto& [node, place] : places) {
        UtilityForKorvel::addChildAt(content, node, {place.x, height + kGap - place.y});
    }
    // Set before the update is scheduled, because update() goes through its children without a
    // check for null.
    m_content = content;
    scheduleUpdate();
    // Holds the view, the lower picture and the scroll bar, so that close() can fade them
    // together, apart from the ground.
    m_list = Node::create();
    LTScrollView* const view = UtilityForScroll::createScrollView(kView.size(), content);
    view->setAnchorPoint({0, 0});
    view->setPosition(kView.origin());
    view->setTouchPriority(TouchPriority::TITLE - 1);
    // Its rows fade away below, and above the header hides them.
    view->setClipping(false);
    // During the world map step of the tutorial the place left earlier is ignored in favour of 1,
    // the value that s_place starts with.
    view->setScrollPerY(TutorialProgress::get() == TutorialProgress::kWorldMap ? 1 : s_place);
    m_list->addChild(view);
    m_view = view;
    UtilityForKorvel::addChildAt(m_list, safeCreateForCCSprite("world_warp_bg_bottom.png"), {0, 94},
                                 {0, 0});
    UtilityForList::addVerticalScrollBar(m_list, view, kNoTag, {.rightInset = 6});
    ScrolledTaps::addTo(*view, std::move(taps));
    addChild(m_list, 1);
    UIAnimation::showPopup(m_list);
    return true;
}

Node* WarpMenu::createCell(const WarpCell& island) {
    Node* const cell = Node::create();
    cell->setContentSize(kCell);
    cell->setAnchorPoint({0.5F, 0.5F});
    const Point middle{kCell.width / 2, kCell.height / 2};
    UtilityForKorvel::addChildAt(cell, safeCreateForCCSprite(island.picture), middle);
    // Offsets in the layout count from the cell's middle. The sprite is returned so that a case
    // can hang a label on it or animate it.
    const auto addMark = [&](const rzlayout::Layout& mark) {
        Sprite* const sprite = safeCreateForCCSprite(mark.getFilename());
        UtilityForKorvel::addChildAt(cell, sprite, middle + mark.getPoint());
        return sprite;
    };
    switch (island.mark) {
    case WarpMark::None: break;
    case WarpMark::Count: {
        Sprite* const plate = addMark(layout::WINDPIN_AREA_CLEAR_STATUS_BASE);
        const engine::Size size = plate->getContentSize();
        UtilityForKorvel::addChildAt(
            plate,
            RZLabelTTF::createNormalFont(formatText(rzresource::worldmap::QUEST_CLEAR_STATUS.get(),
                                                    island.cleared, island.total),
                                         FontCodes::FONT_PATTERN_8),
            {size.width / 2, size.height / 2});
        break;
    }
    // One round takes 2.5 seconds: one to fade out, one to fade in and half a second of rest.
    case WarpMark::Challenge:
        addMark(layout::WINDPIN_AREA_CHALLENGE)
            ->runAction(engine::RepeatForever::create(
                engine::Sequence::create({engine::FadeOut::create(1), engine::FadeIn::create(1),
                                          engine::Delay::create(0.5F)})));
        break;
    case WarpMark::Complete: addMark(layout::WINDPIN_AREA_COMPLETE); break;
    case WarpMark::Points: {
        Sprite* const box = safeCreateForCCSprite("grandvoyage_box_wheel_area.png");
        const engine::Size size = box->getContentSize();
        UtilityForKorvel::addChildAt(cell, box, middle - Point{0, 8});
        auto* const points = RZLabelAtlas::create(formatText("%d/%d", island.cleared, island.total),
                                                  RZLabelAtlas::FONT_TYPE_NUMBER_PARALYZE);
        UtilityForKorvel::addChildAt(box, points, {size.width / 2 + 8, size.height / 2},
                                     {0.5F, 0.5F});
        // The test for a total above 0 keeps an island with 0 of 0 points from being marked as
        // complete.
        if (island.total > 0 && island.cleared == island.total) {
            addMark(layout::WINDPIN_AREA_COMPLETE);
        }
        break;
    }
    }
    // Stays null without a bonus sign, or if none could be created, so both uses below check it.
    RZSSPlayer* const sign =
        island.bonusSign.empty() ? nullptr : RZSSPlayer::create(island.bonusSign, 0);
    if (sign) {
        constexpr float kSize = 0.75F;
        sign->setScale(kSize);
        UtilityForKorvel::addChildAt(cell, sign, {kCell.width / 2, kCell.height - 10}, {0.5F, 0});
    }
    // Without an end there is no countdown, and a sign that exists simply stays visible.
    if (const int64_t end = island.bonusEnd; end > 0) {
        RZLabelTTF* const left = RZLabelTTF::createRZFont("", 7, {255, 153, 85}, true);
        UtilityForKorvel::addChildAt(cell, left, {kCell.width / 2, 78}, {0.5F, 0});
        // The words are worked out from the current time. With an end of 100 there is still a text
        // at 99; at 100 it is empty, which hides the sign too. Label and sign are children of the
        // same cell, so the bare pointers stay good together.
        LiveText::keep(
            left,
            [end]() -> std::string {
                const int64_t now = Clock::wallSeconds();
                return now >= end ? ""
                                  : formatText(rzresource::worldmap::REMAIN.get(),
                                               UtilityForDateTime::limitTimeStr(now, 0, end));
            },
            [left, sign](const std::string& words) {
                left->setString(words);
                if (sign) {
                    sign->setVisible(!words.empty());
                }
            });
    }
    // Comes last so that the marks, sign and label are darkened along with the picture.
    if (!island.isOpen) {
        darken(cell);
    }
    return cell;
}

// What scrolls towards the lower edge fades on the way.
void WarpMenu::update(float) {
    constexpr float kGone = 105.5F;
    constexpr float kWhole = 175.5F;
    for (Node* const part : m_content->getChildren()) {
        const float height = m_content->convertToWorldSpace(part->getPosition()).y;
        // Full at a height of 175.5 and gone at 105.5. At 140.5 the share is 35 / 70 = 0.5, which
        // gives an opacity of 127.
        const float share = std::clamp((height - kGone) / (kWhole - kGone), 0.0F, 1.0F);
        // Parts that are whole and untagged are skipped. One that was dimmed and has come back up
        // still carries the tag, and so gets one last pass that restores 255 and clears it.
        if (share < 1 || part->getTag() == kFaded) {
            UtilityForKorvel::setAllOpacity(part, static_cast<uint8_t>(share * 255));
            part->setTag(share < 1 ? kFaded : kNoTag);
        }
    }
}

Node* WarpMenu::findCell(int areaId) const {
    const auto cell = m_cells.find(areaId);
    return cell == m_cells.end() ? nullptr : cell->second;
}

void WarpMenu::close() {
    // exchange() returns the earlier value, so a second call leaves here and closed() is reported
    // once.
    if (std::exchange(m_isClosing, true)) {
        return;
    }
    constexpr float kTime = 0.2F;
    // Otherwise update() would go on setting the opacity of the rows while they fade out.
    unscheduleUpdate();
    m_ground->runAction(engine::FadeTo::create(kTime, 0));
    // The menu removes itself only after the fade, whereas closed() below is called without
    // waiting for that.
    UIAnimation::fadeOutAll(m_list, engine::Call::create([this] { removeFromParent(); }), kTime);
    m_events.closed();
}

void WarpMenu::onExit() {
    // Saved on every exit, not just in close(), so the place is also kept when the menu leaves
    // along with its scene.
    s_place = m_view->getScrollPerY();
    RZTouchStopLayer::onExit();
}

void WarpMenu::dismiss() {
    // Checked here as well as in close(), or a second tap during the fade would play the sound
    // again.
    if (!m_isClosing) {
        SoundManager::playSE("se_world_windpin_close.ogg");
        close();
    }
}

// Whoever scrolls may begin on the rows that fade below the list.
void WarpMenu::ccTouchEnded(engine::Touch* touch) {
    constexpr float kFingerTremble = 10;
    // Compares only where the touch began and ended: a finger that wanders off and returns to
    // within 10 still counts as a tap.
    if (touch->getLocation().distance(touch->getStartLocation()) < kFingerTremble) {
        dismiss();
    }
}

void WarpMenu::keyBackClicked() {
    // The key is marked as handled even while the menu is already closing and dismiss() does
    // nothing.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    dismiss();
}
