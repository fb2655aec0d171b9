/*
 * Plays a queue of announcements one at a time: an effect animation and, a moment after its start,
 * a sliding text. init collects the texts from UserDataManager, clears them there and starts
 * showNext, which plays the front entry and is called again by the end of that animation. When the
 * queue runs out, the callback given to create is run.
 */
#include "scenes/home/BountyAnnouncements.h"

#include "data/user/UserDataManager.h"
#include "engine/Actions.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/mypage.h"
#include "ui/scroll/RZSlideText.h"

using namespace rzlayout::mypage;

namespace {

constexpr float kTextDelay = 1;
constexpr int kTextWidth = 130;
constexpr int kTextHeight = 60;

const rzlayout::Layout& effectOf(int type) {
    switch (type) {
    case 1: return HOME_ALLIANCE_PLIMSEYS_RANKING_TOP100;
    case 2: return HOME_ALLIANCE_PLIMSEYS_RANKING_TREND;
    case 3: return HOME_ALLIANCE_PLIMSEYS_RANKING_NORMAL;
    default: return HOME_ALLIANCE_PLIMSEYS_RANKING_UPDATE;
    }
}

}  // namespace

BountyAnnouncements* BountyAnnouncements::create(std::function<void()> done) {
    return engine::make<BountyAnnouncements>(std::move(done));
}

bool BountyAnnouncements::init(std::function<void()> done) {
    m_done = std::move(done);
    const UserDataManager::BountyRanking ranking =
        UserDataManager::getInstance().getBountyRanking();
    // The common text comes without a type, so it gets 0, which effectOf turns into the UPDATE
    // effect.
    for (const auto& [text, type] :
         {UserDataManager::Announcement{ranking.common.text, 0}, ranking.user, ranking.alliance}) {
        if (!text.empty()) {
            m_announcements.push_back({effectOf(type).getFilename(), text});
        }
    }
    if (m_announcements.empty()) {
        return false;
    }
    UserDataManager::getInstance().clearBountyRankText();
    m_text = RZSlideText::create("", {.width = kTextWidth,
                                      .height = kTextHeight,
                                      .pattern = FontCodes::FONT_PATTERN_13,
                                      .color = FontCodes::FONT_COLOR_BLACK});
    m_text->setAnchorPoint({0.5f, 0.5f});
    m_text->setPosition(HOME_ALLIANCE_PLIMSEYS_BOUNTY_RANKING_LABEL.getCenterPoint());
    addChild(m_text, 1);
    showNext();
    return true;
}

void BountyAnnouncements::showNext() {
    // An animation that ends before kTextDelay must not leave its text to appear over the next
    // one.
    stopAllActions();
    m_text->setVisible(false);
    while (!m_announcements.empty()) {
        const Announcement announcement = m_announcements.front();
        m_announcements.pop_front();
        RZSSPlayer* effect = RZSSPlayer::create(announcement.animation, 1);
        // An effect that can't be created is skipped together with its text, and the loop tries
        // the next entry.
        if (!effect) {
            continue;
        }
        effect->setPosition(HOME_ALLIANCE_PLIMSEYS_RANKING_UPDATE.getCenterPoint());
        effect->setCallbackForEndOfAnimation([this](Node* ended) {
            ended->removeFromParent();
            showNext();
        });
        addChild(effect);
        after(this, kTextDelay, [this, text = announcement.text] {
            m_text->setText(text);
            m_text->setVisible(true);
            m_text->startInnerScheduler();
        });
        return;
    }
    // Run as an action, not called directly: if none of the effects could be created, this is
    // reached from within init, before the creator has the node.
    runAction(engine::Call::create([this] { m_done(); }));
}
