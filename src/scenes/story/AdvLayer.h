#pragma once

#include <functional>
#include <string>

#include "engine/ColorLayer.h"
#include "net/http/RZHttpAgent.h"
#include "resources/ScenarioDownload.h"
#include "ui/scene/PlayerReturn.h"

class AdvCommunicationLayer;
class RZNormalScene;
class ScriptLayer;

// Plays one story over the screen that adds it: fetches its files, tells the server that it was
// read and runs its script. Whatever goes wrong, it ends, and the screen goes on.
class AdvLayer : public engine::ColorLayer, public ReturnListener {
public:
    // Darkened, the screen behind it can be seen at half its light. Without an id the server isn't
    // told.
    static AdvLayer* create(int64_t scenarioId, const std::string& fileName,
                            bool isDarkened = false, int64_t areaId = 0);
    static AdvLayer* create(const std::string& fileName, bool isDarkened = false) {
        return create(0, fileName, isDarkened);
    }

    // Above all that the screen shows, and gone when "ended" is called.
    static void playOver(RZNormalScene& screen, int64_t scenarioId, const std::string& fileName,
                         bool isDarkened, std::function<void()> ended);

    bool init(int64_t scenarioId, const std::string& fileName, bool isDarkened, int64_t areaId);
    using ColorLayer::init;

    // The screen either asks whether the story has ended or is told once. It then removes the
    // layer.
    bool isFinished() const { return m_isFinished; }
    void setFinishCallback(std::function<void()> callback) { m_onFinish = std::move(callback); }

    // A story that was showing a movie ends with the first call and begins again with the second.
    void resetScript();
    void restartScript();
    void playerReturned() override;

    void draw() override;
    void keyBackClicked() override;

private:
    void showProgress(float);
    void downloaded(DownloadScenarioResourcesCallbackMessage* message);
    void closeOverlay();
    void skipDownload();
    void sendRead(bool isPlayed);
    void play();
    void lookForEnd(float);
    void removeScript();
    void finish();
    void tellEnd(float);

    int64_t m_scenarioId = 0;
    std::string m_fileName;
    bool m_isFinished = false;
    bool m_beginsAgain = false;
    std::function<void()> m_onFinish;
    // Children; the first while files are fetched.
    AdvCommunicationLayer* m_overlay = nullptr;
    RZHttpAgent::Bracket m_bracket;
    ScriptLayer* m_script = nullptr;
};
