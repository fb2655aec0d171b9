#include "scenes/arenafight/FightFilm.h"

#include <algorithm>
#include <utility>

#include "scenes/arenafight/FightView.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForFile.h"

namespace arenafight {
namespace {

constexpr int kDepth = 400;
// Between these the film stays as long as its portrait plays.
constexpr const char* kPortraitBegins = "cutin_ssd_on";
constexpr const char* kPortraitEnds = "cutin_ssd_off";

}  // namespace

FightFilm::FightFilm(FightView& view, Look look) : FightElement(view), m_look(std::move(look)) {
    if (!UtilityForFile::isExistFile(m_look.file)) {
        end();
    }
}

void FightFilm::begin() {
    m_hasBegun = true;
    placeOnPanel(engine::Node::create(), kDepth);
    m_node->setPosition(m_look.place);
    if (!m_look.back.empty()) {
        m_back = addAnimation(*m_node, m_look.back, 1, {}, 0, m_look.changes);
    }
    if (m_look.content) {
        if (engine::Node* const content = m_look.content()) {
            m_node->addChild(content, 2);
        }
    }
    m_player = addAnimation(*m_node, m_look.file, 1, {}, 1, m_look.changes);
    if (!m_look.portrait.empty()) {
        m_portrait = addAnimation(*m_node, m_look.portrait, 1, {}, 1);
    }
    if (m_player) {
        m_player->setCallbackWithTag(kPortraitEnds, [this](engine::Node*) {
            if (m_portrait) {
                jumpBehind(kPortraitBegins);
            }
        });
    }
    for (RZSSPlayer* const player : {m_back, m_player}) {
        if (player) {
            player->setCallbackWithTag("screen_shake", [this](engine::Node*) { m_view.shake(); });
        }
    }
}

void FightFilm::jumpBehind(const char* tag) {
    if (const int frame = m_player ? m_player->getFrameNoOfTag(tag) : -1; frame >= 0) {
        m_player->setFrameNo(frame + 1);
    }
}

void FightFilm::endPortrait() {
    removePart(m_portrait);
    jumpBehind(kPortraitEnds);
}

bool FightFilm::tap() {
    constexpr int kTicks = 10;
    if (!m_portrait) {
        return false;
    }
    if (m_ticksForSecondTap > 0) {
        endPortrait();
    } else {
        m_ticksForSecondTap = kTicks;
    }
    return true;
}

void FightFilm::move() {
    if (hasEnded()) {
        return;
    }
    if (!m_hasBegun) {
        // Until those before it are over.
        if (m_look.isHeldFor) {
            for (const FightFilm* const film : m_view.all<FightFilm>()) {
                if (film == this) {
                    break;
                }
                if (film->isHeldFor() && !(m_look.isBesideLast && film->m_hasBegun)) {
                    return;
                }
            }
        }
        begin();
    }
    m_ticksForSecondTap = std::max(0, m_ticksForSecondTap - 1);
    if (m_portrait && m_portrait->isEndOfAnimation()) {
        endPortrait();
    }
    if (!m_player || (m_player->isEndOfAnimation() && !m_portrait)) {
        end();
        return;
    }
    m_player->next();
    if (m_portrait) {
        m_portrait->next();
    }
    if (m_back) {
        m_back->next();
    }
}

}  // namespace arenafight
