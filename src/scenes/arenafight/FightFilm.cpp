#include "scenes/arenafight/FightFilm.h"

#include <utility>

#include "scenes/arenafight/FightView.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForFile.h"

namespace arenafight {
namespace {

constexpr int kDepth = 400;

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
    for (RZSSPlayer* const player : {m_back, m_player}) {
        if (player) {
            player->setCallbackWithTag("screen_shake", [this](engine::Node*) { m_view.shake(); });
        }
    }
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
    if (!m_player || m_player->isEndOfAnimation()) {
        end();
        return;
    }
    m_player->next();
    if (m_back) {
        m_back->next();
    }
}

}  // namespace arenafight
