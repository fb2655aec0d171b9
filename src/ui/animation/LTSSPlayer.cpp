/*
 * Plays a sprite animation: a position counted in frames moves along the time line, and sprites
 * show the parts of the frame it stands on. update() moves the position, reports the marked frames
 * on the way, then redraws if the look has changed. Without inner batching each part has a sprite
 * of its own; with it, batch nodes lend out sprites by texture in drawing order. Callbacks may
 * replace the animation or move the position, so the code checks for both after calling them.
 */
#include "ui/animation/LTSSPlayer.h"

#include "engine/BatchNode.h"
#include "engine/Director.h"
#include "engine/Texture.h"
#include "engine/actions/IntervalActions.h"

using engine::Blending;
using engine::Sprite;
using engine::Texture;

LTSSPlayer::LTSSPlayer() = default;

LTSSPlayer::~LTSSPlayer() = default;

bool LTSSPlayer::initWithBatching(bool innerBatch) {
    m_isInnerBatch = innerBatch;
    return Sprite::init();
}

// The data must not be null and needs at least one frame: frameAt() clamps to the last one and
// advance() divides by their number.
void LTSSPlayer::showAnimation(std::shared_ptr<const LTSSData> data, Textures textures) {
    clearAnimation();
    m_data = std::move(data);
    m_textures = std::move(textures);
    m_states.resize(m_data->parts.size());
    if (!m_isInnerBatch) {
        // One sprite for each part, in the same order, so that a part's index finds its sprite in
        // spriteFor().
        for (size_t i = 0; i < m_data->parts.size(); ++i) {
            m_sprites.push_back(Sprite::create());
            m_sprites.back()->setColor(m_partColor);
            addChild(m_sprites.back());
        }
    }
    m_position = 0;
    m_step = 1;
    m_loopCount = 0;
    m_hasEnded = false;
    // Drawn at once, so that the first frame shows before the first update.
    drawFrame(0);
    if (isRunning()) {
        scheduleUpdate();
    }
}

void LTSSPlayer::clearAnimation() {
    unscheduleUpdate();
    removeAllChildren();
    m_data = nullptr;
    m_textures.clear();
    m_states.clear();
    m_sprites.clear();
    m_batches.clear();
}

// Nothing is drawn until the next update. The flag lets update() notice a jump made by a callback:
// the walk over passed frames stops, and an end reached in the same update isn't reported.
void LTSSPlayer::setFrameNo(int frame) {
    m_position = static_cast<float>(frame);
    m_hasJumped = true;
}

// 0 means no limit; a negative number leaves the old limit.
void LTSSPlayer::setLoop(int limit) {
    if (limit >= 0) {
        m_loopLimit = limit;
    }
}

void LTSSPlayer::setFrameSkipEnabled(bool isEnabled) {
    m_isFrameSkipEnabled = isEnabled;
    // The fixed steps then start from a whole frame.
    m_position = std::trunc(m_position);
}

bool LTSSPlayer::getPartState(LTSSPartState& state, std::string_view name) const {
    // Without an animation m_states is empty, so m_data isn't touched. The first part that matches
    // wins.
    for (size_t i = 0; i < m_states.size(); ++i) {
        if (m_data->parts[i].name == name) {
            state = m_states[i];
            return true;
        }
    }
    return false;
}

bool LTSSPlayer::getPartStatePrefix(LTSSPartState& state, std::string_view prefix) const {
    for (size_t i = 0; i < m_states.size(); ++i) {
        if (m_data->parts[i].name.starts_with(prefix)) {
            state = m_states[i];
            return true;
        }
    }
    return false;
}

void LTSSPlayer::runFadeOut(float duration, uint8_t opacity) {
    // A fade out doesn't brighten: a player already below the target keeps its opacity.
    // runFadeIn() is the counterpart.
    if (getOpacity() >= opacity) {
        runAction(engine::FadeTo::create(duration, opacity));
    }
}

void LTSSPlayer::runFadeIn(float duration, uint8_t opacity) {
    if (getOpacity() <= opacity) {
        runAction(engine::FadeTo::create(duration, opacity));
    }
}

// ---- the time line ------------------------------------------------------------------------------

// The scheduler keeps what it updates alive, so a player that never gets on the stage must not be
// on its list.
void LTSSPlayer::onEnter() {
    Sprite::onEnter();
    // An animation whose end has been reported stays at rest when the player comes back on the
    // stage.
    if (m_data && !m_hasEnded) {
        scheduleUpdate();
    }
}

void LTSSPlayer::onExit() {
    unscheduleUpdate();
    Sprite::onExit();
}

void LTSSPlayer::update(float dt) {
    if (!m_data) {
        return;
    }
    // A callback may drop the last other reference to the player or to its data; both must outlive
    // this call.
    const engine::Ref<LTSSPlayer> alive(this);
    const std::shared_ptr<const LTSSData> data = m_data;
    const int from = getFrameNo();
    m_hasJumped = false;
    bool hasEnded = false;
    // Once the passes are used up the position rests, but the redraw below still follows changes
    // of opacity, mirroring or colour.
    if (m_loopLimit == 0 || m_loopCount < m_loopLimit) {
        const int passesBefore = m_loopCount;
        hasEnded = advance(dt);
        const int passes = m_loopCount;
        // The frame was late, but a mark on the way led back: those passes never came.
        if (tellPassedFrames(from) && m_loopCount == passes) {
            m_loopCount = passesBefore;
        }
    }
    // A callback on the way may have taken or replaced the animation, or a command led back into
    // it.
    if (m_data != data) {
        return;
    }
    redrawFrame(getFrameNo());
    // Without a callback the player stays scheduled on its last frame. After a jump the animation
    // goes on, so its end isn't told.
    if (hasEnded && !m_hasJumped && m_onEnd) {
        m_hasEnded = true;
        unscheduleUpdate();
        // The copy keeps the function alive should it replace m_onEnd while it runs.
        const Callback onEnd = m_onEnd;
        onEnd(this);
    }
}

// True when the last pass has ended.
bool LTSSPlayer::advance(float dt) {
    // Without frame skipping each update counts as one regular interval, so a late one slows the
    // animation instead of leaving frames out.
    const float time = m_isFrameSkipEnabled ? dt : engine::Director::instance().getFrameInterval();
    m_position += time * static_cast<float>(m_data->frameRate) * m_step;

    const int count = static_cast<int>(m_data->frames.size());
    const int frame = getFrameNo();
    if (m_step >= 0 ? frame < count : frame >= 0) {
        return false;
    }
    // With 10 frames, 23 going forward makes 2 passes and leaves frame 3. Going backward, -13
    // gives -13 / 10 = -1, so 1 + 1 = 2 passes.
    const int passes = frame / count;
    m_loopCount += m_step >= 0 ? passes : 1 - passes;
    if (m_loopLimit != 0 && m_loopCount >= m_loopLimit) {
        // Rests on the final frame of the pass, so the picture stays when the animation is over.
        m_position = m_step >= 0 ? static_cast<float>(count - 1) : 0;
        return true;
    }
    if (m_step >= 0) {
        m_position -= static_cast<float>(passes * count);
    } else {
        // % keeps the sign in C++, so count is added: -13 % 10 is -3, which becomes 7.
        m_position = static_cast<float>((frame % count + count) % count);
    }
    return false;
}

// Walks from the frame after "from" to the current one, over the end of the list if need be, and
// reports the marked ones. True when a callback jumped before the walk had crossed into the next
// pass; update() then takes back the passes that advance() had counted.
bool LTSSPlayer::tellPassedFrames(int from) {
    const std::shared_ptr<const LTSSData> data = m_data;
    const int count = static_cast<int>(data->frames.size());
    const int to = std::clamp(getFrameNo(), 0, count - 1);
    const float fraction = m_position - std::trunc(m_position);
    // Adding count - 1 steps back by one modulo count: with 10 frames, (3 + 9) % 10 = 2.
    const int direction = m_step >= 0 ? 1 : count - 1;
    bool isNextPass = false;
    // -1 is let through so that going forward from there reports frame 0. When "from" equals "to",
    // nothing is told.
    for (int frame = std::clamp(from, -1, count - 1); frame != to;) {
        isNextPass |= frame == (m_step >= 0 ? count - 1 : 0);
        frame = (frame + direction) % count;
        if (!data->frames[frame].hasUserData) {
            continue;
        }
        // The position stands on the marked frame during its callbacks, so one that asks for the
        // frame number gets that frame and not the target.
        m_position = static_cast<float>(frame) + fraction;
        tellUserData(frame);
        if (m_hasJumped || m_data != data) {
            return m_hasJumped && !isNextPass;
        }
    }
    m_position = static_cast<float>(to) + fraction;
    return false;
}

void LTSSPlayer::tellUserData(int frame) {
    const std::shared_ptr<const LTSSData> data = m_data;
    const float scale = engine::Director::instance().getContentScaleFactor();
    m_drawn.reset();  // the parts' places change here
    for (const LTSSPartFrameData& part : data->frames[frame].parts) {
        if (part.sourceWidth < 0 || part.sourceHeight < 0) {
            continue;
        }
        m_states[part.part].x = std::trunc(part.x / scale);
        m_states[part.part].y = -std::trunc(part.y / scale);
        // Parts without user data are told too, with null, so the receiver must expect it. There
        // is no sprite to pass, because this frame hasn't been drawn.
        userDataReached(part.userData.get(), nullptr);
        if (m_data != data) {
            return;
        }
    }
}

// Unlike tellUserData(), this passes the sprites that the last drawFrame() chose, so the current
// frame should have been drawn before. The sprite is null for a part that wasn't drawn. An
// animation must be set, since frameAt() doesn't check.
void LTSSPlayer::tellDrawnUserData() {
    const engine::Ref<LTSSPlayer> alive(this);
    const std::shared_ptr<const LTSSData> data = m_data;
    const LTSSFrameData& frame = frameAt(getFrameNo());
    for (const LTSSPartFrameData& part : frame.parts) {
        if (part.userData) {
            userDataReached(part.userData.get(), m_states[part.part].sprite);
            if (m_data != data) {
                return;
            }
        }
    }
}

// ---- drawing ------------------------------------------------------------------------------------

const LTSSFrameData& LTSSPlayer::frameAt(int frame) const {
    // setFrameNo() takes any number: of 10 frames, -3 shows the first and 25 the last.
    return m_data->frames[std::clamp<int>(frame, 0, m_data->frames.size() - 1)];
}

void LTSSPlayer::redrawFrame(int frame) {
    // Opacity, mirroring and colour are written into the parts' sprites, so a change of one needs
    // a new drawing even on the same frame.
    if (m_drawn != Look{frame, getOpacity(), m_isMirrored} || m_partColor != getColor()) {
        drawFrame(frame);
    }
}

void LTSSPlayer::drawFrame(int frame) {
    m_drawn = {frame, getOpacity(), m_isMirrored};
    // A colour that was set on the player, as on any other picture, is meant for all its parts.
    if (m_partColor != getColor()) {
        setPartColor(getColor());
    }
    // Sprites are kept from frame to frame. Everything counts as unused and hidden first, and the
    // parts of this frame then claim what they need.
    for (Batch& batch : m_batches) {
        batch.used = 0;
    }
    m_batch = 0;
    for (Sprite* sprite : m_sprites) {
        sprite->setVisible(false);
    }
    for (LTSSPartState& state : m_states) {
        state.sprite = nullptr;
    }

    const float scale = engine::Director::instance().getContentScaleFactor();
    const auto& parts = frameAt(frame).parts;
    for (size_t i = 0; i < parts.size(); ++i) {
        const LTSSPartFrameData& part = parts[i];
        const int image = m_data->parts[part.part].image;
        Texture* texture =
            image >= 0 && size_t(image) < m_textures.size() ? m_textures[image].get() : nullptr;
        LTSSPartState& state = m_states[part.part];
        if (part.isDrawn() && texture) {
            state.sprite = spriteFor(part, texture, i);
            placePart(state.sprite, part, getOpacity(), m_isMirrored);
        }
        // A part that the frame doesn't draw still moves, so getPartState() can follow it. One
        // that should be drawn but has no texture keeps its last place.
        if (state.sprite || !part.isDrawn()) {
            state.x = part.x / scale;
            state.y = -(part.y / scale);
        }
    }

    for (Batch& batch : m_batches) {
        batch.node->setVisible(batch.used > 0);
        // A fuller frame may have left more sprites than this one uses; the surplus is hidden, not
        // removed.
        for (size_t i = 0; i < batch.sprites.size(); ++i) {
            batch.sprites[i]->setVisible(i < batch.used);
        }
    }
}

// "order" is the part's place in the frame's list. As the z order it puts later parts in front; in
// a batch the order of lending does the same.
Sprite* LTSSPlayer::spriteFor(const LTSSPartFrameData& part, Texture* texture, size_t order) {
    if (m_isInnerBatch) {
        return nextBatchedSprite(texture);
    }
    Sprite* sprite = m_sprites[part.part];
    sprite->setTexture(texture);
    sprite->setVisible(true);
    if (sprite->getZOrder() != static_cast<int>(order)) {
        sprite->setZOrder(static_cast<int>(order));
    }
    // The sprite serves this one part, whose blend is the same in all frames, so the default case
    // has nothing to undo.
    switch (m_data->parts[part.part].blend) {
    case LTSSPartData::Blend::Multiply:
        sprite->setBlending(
            {engine::BlendFactor::DestinationColor, engine::BlendFactor::OneMinusSourceAlpha});
        break;
    case LTSSPartData::Blend::Add: sprite->setBlending(Blending::kAdditive); break;
    default: break;
    }
    return sprite;
}

Sprite* LTSSPlayer::nextBatchedSprite(Texture* texture) {
    // The search only goes forward within a frame, which keeps the drawing order: parts with
    // textures A, B, A need three batches, since reusing the first would put the last part behind
    // B. Batches left from earlier frames are passed over when their texture doesn't fit.
    while (m_batch < m_batches.size() && m_batches[m_batch].node->getTexture() != texture) {
        ++m_batch;
    }
    if (m_batch == m_batches.size()) {
        m_batches.push_back({engine::BatchNode::createWithTexture(texture), {}});
        addChild(m_batches.back().node);
    }
    Batch& batch = m_batches[m_batch];
    if (batch.used == batch.sprites.size()) {
        batch.sprites.push_back(Sprite::createWithTexture(texture));
        batch.sprites.back()->setColor(m_partColor);
        batch.node->addChild(batch.sprites.back());
    }
    return batch.sprites[batch.used++];
}

void LTSSPlayer::placePart(Sprite* sprite, const LTSSPartFrameData& part, uint8_t opacity,
                           bool isMirrored) {
    const float scale = engine::Director::instance().getContentScaleFactor();
    // Mirrored, the x position, the rotation and the horizontal scale change sign together, which
    // reflects the part about the player's own vertical axis.
    const float side = isMirrored ? -1 : 1;
    sprite->setTextureRect({part.sourceX / scale, part.sourceY / scale, part.sourceWidth / scale,
                            part.sourceHeight / scale});
    // The player's opacity scales the part's: 128 and 128 give 16384 / 255 = 64. A negative one
    // counts as 0.
    sprite->setOpacity(static_cast<uint8_t>(opacity * std::max<int>(part.opacity, 0) / 255));
    // The anchor is a fraction of the source picture: an origin of 16 in a width of 64 gives 0.25.
    // The source size must not be 0.
    sprite->setAnchorPoint({float(part.originX) / float(part.sourceWidth),
                            float(part.originY) / float(part.sourceHeight)});
    sprite->setFlipX(part.flip & LTSSPartFrameData::FLIP_X);
    sprite->setFlipY(part.flip & LTSSPartFrameData::FLIP_Y);
    sprite->setRotation(-part.rotation * side);
    sprite->setScaleX(part.scaleX * side);
    sprite->setScaleY(part.scaleY);
    sprite->setPosition({part.x / scale * side, -(part.y / scale)});
}

void LTSSPlayer::setPartColor(const engine::Color3& color) {
    // Kept as well, because nextBatchedSprite() gives it to sprites that are made later.
    m_partColor = color;
    for (Sprite* sprite : m_sprites) {
        sprite->setColor(color);
    }
    for (const Batch& batch : m_batches) {
        for (Sprite* sprite : batch.sprites) {
            sprite->setColor(color);
        }
    }
}
