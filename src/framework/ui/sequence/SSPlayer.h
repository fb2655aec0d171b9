#pragma once

#include <functional>
#include <map>
#include <optional>

#include "engine/Node.h"
#include "framework/core/ListenerList.h"
#include "framework/ui/sequence/SSPlayback.h"
#include "framework/ui/sequence/SSSequence.h"

class SSPlayer;

class SSPlayerDelegate {
public:
    virtual ~SSPlayerDelegate() = default;
    // The delegate may move the player, which then goes on from there.
    virtual void onUserData(SSPlayer& player, const SSUserData& data) {}
    virtual void onPlayEnd(SSPlayer& player) {}
};

// Plays a frame sequence. It shows the first frame and waits for play().
class SSPlayer : public engine::Node, public engine::Tintable {
public:
    // Other pictures in place of those that the file names.
    using Replacements = std::map<std::string, std::string>;
    struct PartState {
        engine::Point position;
        float rotation = 0;
        float scaleX = 1;
        float scaleY = 1;
        // Null for a part that this frame doesn't draw.
        SSPartSprite* sprite = nullptr;
    };

    static SSPlayer* create() { return engine::make<SSPlayer>(); }
    // Null when the file can't be read. "loop" is how often it plays, 0 for ever.
    static SSPlayer* create(const std::string& file, const std::string& imageFolder = "",
                            int loop = 0, const Replacements& replacements = {});

    bool init() override;
    void setAnimation(std::shared_ptr<const SSSequence> sequence, const std::string& imageFolder,
                      int loop, const Replacements& replacements = {});
    void clearAnimation();
    const SSSequence* getAnimation() const { return m_sequence.get(); }

    void play() { m_isPlaying = true; }
    void pause() { m_isPlaying = false; }
    void stop();
    bool isPlaying() const { return m_isPlaying; }
    // None of these redraws; the next frame does.
    void head() { moveTo(0); }
    void tail() { moveTo(getTotalFrame() - 1); }
    void next() { moveTo(m_playback.frame() + 1); }
    void prev() { moveTo(m_playback.frame() - 1); }
    int getFrame() const { return m_playback.frame(); }
    int getTotalFrame() const { return m_sequence ? m_sequence->getFrameCount() : 0; }
    float getStep() const { return m_playback.step; }
    void setStep(float step) { m_playback.step = step; }
    int getLoop() const { return m_playback.loopLimit; }
    void setLoop(int loop);
    int getLoopCount() const { return m_playback.loopCount; }
    void clearLoopCount() { m_playback.loopCount = 0; }
    // Without skipping each of the engine's frames moves it by the same.
    void setFrameSkipEnabled(bool isEnabled);

    void addDelegate(const WeakPointer<SSPlayerDelegate>& delegate) { m_delegates.add(delegate); }
    void removeDelegate(const SSPlayerDelegate* delegate) { m_delegates.remove(delegate); }
    // Hears the end in place of the delegates.
    void setPlayEndCallback(std::function<void(SSPlayer&)> ended) { m_ended = std::move(ended); }

    std::optional<PartState> getPartState(const std::string& name) const;
    // The scale stays as it was set.
    void setFlipX(bool isFlipped) { m_body->setScaleX(isFlipped ? -1.f : 1.f); }
    void setFlipY(bool isFlipped) { m_body->setScaleY(isFlipped ? -1.f : 1.f); }

    engine::Color3 getColor() const override { return m_color; }
    void setColor(const engine::Color3& color) override;
    uint8_t getOpacity() const override { return m_opacity; }
    void setOpacity(uint8_t opacity) override;

    void update(float dt) override;

private:
    // Carries what a part takes over from its parents.
    struct Place {
        engine::Node* holder = nullptr;
        SSPartSprite* sprite = nullptr;
    };

    void moveTo(int frame);
    void loadImages(const std::string& folder, const Replacements& replacements);
    bool tellUserData(int frame);
    void tellEnd();
    void showFrame(int frame);
    const Place& placeAt(size_t index);
    void showPose(const SSSequence::Pose& pose, const Place& place);
    void takeOverTransforms();

    engine::Ref<engine::Node> m_body;
    std::shared_ptr<const SSSequence> m_sequence;
    std::vector<engine::Ref<engine::Texture>> m_images;
    std::vector<Place> m_places;
    std::vector<PartState> m_states;
    SSPlayback m_playback;
    bool m_isPlaying = false;
    bool m_isSkipping = true;
    // Set when a listener moves the player while it is told.
    bool m_hasJumped = false;
    engine::Color3 m_color;
    uint8_t m_opacity = 255;
    ListenerList<SSPlayerDelegate> m_delegates;
    std::function<void(SSPlayer&)> m_ended;
};
