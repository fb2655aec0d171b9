#pragma once

#include <functional>
#include <map>

#include "engine/Matrix.h"
#include "framework/core/ListenerList.h"
#include "framework/ui/sequence/SSPlayback.h"
#include "framework/ui/sequence/SSProjectFiles.h"

class SSProjectPlayer;

class SSProjectPlayerDelegate {
public:
    virtual ~SSProjectPlayerDelegate() = default;
    // The delegate may move the player, which then goes on from there.
    virtual void onUserData(SSProjectPlayer& player, const SSUserData& data) {}
    virtual void onPlayEnd(SSProjectPlayer& player) {}
};

// Plays the animations of a project, also those that stand inside others.
class SSProjectPlayer : public engine::Node, public engine::Tintable {
public:
    static SSProjectPlayer* create() { return engine::make<SSProjectPlayer>(); }

    bool init() override;
    // What SSProjectFiles knows by that key; nothing is shown for an unknown one.
    void setData(const std::string& key);
    // "animation" or "pack/animation"; an unknown one changes nothing. "loop" is how often it
    // plays, 0 for ever.
    bool play(const std::string& animation, int loop = 0, int startFrame = 0);
    void pause() { m_isPaused = true; }
    void resume() { m_isPaused = false; }
    void stop() { m_isPlaying = false; }
    bool isPlaying() const { return m_isPlaying; }
    void setFrame(int frame);
    int getFrame() const { return m_playback.frame(); }
    int getMaxFrame() const { return m_animation ? m_animation->frameCount : 0; }
    void setStep(float step) { m_playback.step = step; }
    void setFrameSkipEnabled(bool isEnabled) { m_isSkipping = isEnabled; }
    // -1 when there is none.
    int getLabelToFrame(const std::string& label) const;

    void setDelegate(const WeakPointer<SSProjectPlayerDelegate>& delegate) {
        m_delegate = delegate;
    }
    // Called after the delegate.
    void setPlayEndCallback(std::function<void(SSProjectPlayer&)> ended) {
        m_ended = std::move(ended);
    }

    // Null for unknown parts.
    SSPartSprite* getPart(const std::string& name) const;
    SSProjectPlayer* getInstancePartAnimation(const std::string& name) const;
    // Of the frame that is shown, in the space of the player's parent.
    std::optional<engine::Point> getPartPosition(const std::string& name) const;
    // Shown in place of the cell's texture; null takes it back.
    bool changePartTexture(const std::string& name, engine::Texture* texture);
    void setPartVisible(const std::string& name, bool isVisible);
    // An independent one goes on by itself, whatever frame this player shows.
    bool changeInstancePart(const std::string& name, const std::string& animation,
                            bool isIndependent = false);

    void setFlipX(bool isFlipped) { m_body->setScaleX(isFlipped ? -1.f : 1.f); }
    void setFlipY(bool isFlipped) { m_body->setScaleY(isFlipped ? -1.f : 1.f); }
    engine::Color3 getColor() const override { return m_color; }
    void setColor(const engine::Color3& color) override { m_color = color; }
    uint8_t getOpacity() const override { return m_opacity; }
    void setOpacity(uint8_t opacity) override { m_opacity = opacity; }

    void update(float dt) override;

private:
    struct Part {
        // Carries what the part takes over from its parents.
        engine::Node* holder = nullptr;
        SSPartSprite* sprite = nullptr;
        engine::Ref<engine::Texture> texture;
        bool isVisible = true;
        SSProjectPlayer* instance = nullptr;
        bool isIndependent = false;
        float time = 0;  // of an independent one
        engine::AffineTransform chain;
        engine::Matrix place;
    };

    void buildParts();
    Part* find(const std::string& name);
    const Part* find(const std::string& name) const;
    bool tellUserData(int frame);
    void showFrame(int frame);
    void showPart(const SSProject::Pose& pose, Part& part);
    void showPicture(const SSProject::Pose& pose, const Part& part, int opacity);
    void moveInstance(const SSProject::Pose& pose, Part& part, int opacity);
    void placeParts(const std::vector<const SSProject::Pose*>& poses);

    engine::Ref<engine::Node> m_body;
    std::string m_key;
    std::shared_ptr<const SSProjectSet> m_set;
    const SSProject::Animation* m_animation = nullptr;  // of the set
    std::vector<Part> m_parts;
    SSPlayback m_playback;
    bool m_isPlaying = false;
    bool m_isPaused = false;
    bool m_isSkipping = true;
    bool m_hasJumped = false;
    int m_toldFrame = -1;
    engine::Color3 m_color;
    uint8_t m_opacity = 255;
    // What this player takes over from the part that it stands in.
    int m_instanceOpacity = 255;
    std::array<float, 3> m_instanceRotation{};
    // Shared by all that stand inside one another, since a file may put an animation into itself.
    std::shared_ptr<int> m_instancesLeft;
    WeakPointer<SSProjectPlayerDelegate> m_delegate;
    std::function<void(SSProjectPlayer&)> m_ended;
};
