/*
 * Takes a queue of contents through their opening, one at a time. showNext plays the effect over
 * the lock of the first entry, opened unlocks it and lets the speech run, and report takes it off
 * the queue, tells the server and returns to showNext. The entry stays at the front until report,
 * so all three steps work on the same one. When the queue is empty, the layer removes itself and
 * calls "done".
 */
#include "ui/popup/ContentOpeningLayer.h"

#include "data/quest/ContentConditions.h"
#include "data/user/UserDataSync.h"
#include "db/models/master/home/MstUnlockSpeechModel.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/TouchPriority.h"

namespace {

constexpr int kTouchPriority = TouchPriority::POPUP;
constexpr int kDepth = 20'000;

}  // namespace

ContentOpeningLayer* ContentOpeningLayer::show(engine::Node* parent,
                                               std::vector<ContentOpening> contents,
                                               std::function<void()> done) {
    // Drops what isn't news before a layer exists. If nothing is left, "done" runs at once, before
    // show returns.
    std::erase_if(contents, [](const ContentOpening& content) {
        return !ContentConditions::isJustMet(content.category);
    });
    if (contents.empty()) {
        if (done) {
            done();
        }
        return nullptr;
    }
    auto* layer = engine::make<ContentOpeningLayer>();
    layer->m_contents = {contents.begin(), contents.end()};
    layer->m_done = std::move(done);
    layer->setTouchPriority(kTouchPriority);
    layer->setKeyEnabled(true);
    parent->addChild(layer, kDepth);
    layer->showNext();
    return layer;
}

void ContentOpeningLayer::keyBackClicked() {
    // Marks the key as dealt with and does nothing else, so it can't close the layer halfway
    // through.
    BackKeyExecuteStatus::instance()->setIsDone(true);
}

void ContentOpeningLayer::showNext() {
    if (m_contents.empty()) {
        // Taken out of the member first, because removeFromParent may destroy this layer. After it
        // only the local copy is used.
        const auto done = std::exchange(m_done, {});
        removeFromParent();
        if (done) {
            done();
        }
        return;
    }
    engine::Node* const lock = m_contents.front().findLock();
    if (!lock) {
        // The opening was shown before, but the server doesn't know yet.
        report();
        return;
    }
    RZSSPlayer* effect = RZSSPlayer::create("zurovez_eraro_unlock_01.ssd", 1);
    if (effect) {
        // The lock's position counts from its own parent, so it goes through world coordinates
        // into those of this layer.
        effect->setPosition(
            convertToNodeSpace(lock->getParent()->convertToWorldSpace(lock->getPosition())));
        addChild(effect);
    }
    // The effect shows how the lock breaks.
    lock->setVisible(false);
    // Copes with a missing effect, and goes on to opened either way.
    playToEnd(effect, [this](Node* ended) {
        if (ended) {
            ended->removeFromParent();
        }
        opened();
    });
}

void ContentOpeningLayer::opened() {
    const ContentOpening& content = m_contents.front();
    content.open();
    const auto lines = !content.speech.empty()
                           ? content.speech
                           : MstUnlockSpeechModel::getUnlockSpeech(
                                 content.category, MstUnlockSpeechModel::MESSAGE_TYPE_UNLOCK);
    auto* speech = UtilityForLock::createSpeech(lines, [this] { report(); });
    if (!speech) {
        return;
    }
    addChild(speech);
    if (Node* highlight = content.highlight ? content.highlight() : nullptr) {
        speech->addChild(highlight, 1);
    }
}

void ContentOpeningLayer::report() {
    // Copied, since pop_front destroys the entry while the request still needs the category. The
    // entry is gone before the server answers, and the answer isn't looked at, so a failure
    // doesn't hold up the next opening.
    const auto category = m_contents.front().category;
    m_contents.pop_front();
    const auto request = [category](RZHttpAgent& agent, auto done) {
        UserDataSync::updateUserUnlockLevels(
            {MstUnlockLevelModel::getServerIdFromCategory(category)}, agent, done);
    };
    // If the server can't be told now, it is told the next time.
    askServer(
        this, request, [this](ASYNC_RESULT) { showNext(); }, Waiting::Clear);
}
