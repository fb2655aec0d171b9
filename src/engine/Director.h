#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

class Node;
class Scene;

enum class Projection { Flat = 0, Perspective = 1, Custom = 2 };

// Fills the matrix stacks whenever the custom projection is chosen.
class ProjectionDelegate {
public:
    virtual ~ProjectionDelegate() = default;
    virtual void updateProjection() = 0;
};

// Draws with plain OpenGL after everything else of the frame.
class PostSceneDrawer {
public:
    virtual ~PostSceneDrawer() = default;
    virtual void draw() = 0;
};

// Shows scenes and runs the frames: actions and timers, then a change of scene if one was asked
// for, then the picture.
class Director {
public:
    static Director& instance();

    // ---- scenes; each change happens in the next frame, never inside the call, and until then
    // the scene that is left hears no taps and no keys ----
    void runScene(Scene* scene);
    void replaceScene(Scene* scene);
    void pushScene(Scene* scene);
    // The scene below comes back, inside the transition that is made for it, if any. Popping the
    // last one ends the application.
    using MakeTransition = std::function<Scene*(Scene* next)>;
    void popScene(const MakeTransition& makeTransition = {});
    // Makes the scene the only one. Does nothing before there is a first scene.
    void topScene(Scene* scene);
    // Leaves the application: the next frame ends all scenes and the phone's activity.
    void end() { m_hasEnded = true; }
    bool hasEnded() const { return m_hasEnded; }

    Scene* getRunningScene() const { return m_running; }
    // The one that the next frame switches to, or null.
    Scene* getNextScene() const { return m_next; }
    size_t getSceneCount() const { return m_scenes.size(); }
    // The last of the stack, or null.
    Scene* getTopScene() const;

    // ---- frames ----
    // Runs a frame when it is time for one; false when there is nothing new to present.
    bool mainLoop();
    // Runs a frame now.
    void drawFrame();
    // Seconds from frame to frame.
    float getFrameInterval() const { return m_frameInterval; }
    void setFrameInterval(float seconds) { m_frameInterval = seconds; }
    // Tests let every frame last the same; without a value the clock counts.
    void setFixedDelta(std::optional<float> seconds) { m_fixedDelta = seconds; }
    // The next frame starts counting from zero, as after a return from the background.
    void restartClock() { m_lastFrame = -1; }
    // The picture alone, without timers, actions and changes of scene.
    void drawScene();

    // ---- the window ----
    // Always the design size.
    Size getWindowSize() const;
    // Pixels of a picture for each point.
    float getContentScaleFactor() const { return m_contentScaleFactor; }
    void setContentScaleFactor(float factor) { m_contentScaleFactor = factor; }
    void setClearColor(float red, float green, float blue, float alpha);
    // Between the top left origin of the screen and the bottom left one of the engine; both ways.
    Point convertToGL(const Point& point) const;

    Projection getProjection() const { return m_projection; }
    // Stays in force for all that is drawn after it, until it is changed.
    void setProjection(Projection projection);
    // Whether what lies flat is drawn where its points are. Neither a custom projection nor one for
    // a moment, such as a render texture's, promises that.
    bool isWindowProjected() const;
    ProjectionDelegate* getProjectionDelegate() const { return m_projectionDelegate; }
    void setProjectionDelegate(ProjectionDelegate* delegate) { m_projectionDelegate = delegate; }

    // ---- over the scenes ----
    PostSceneDrawer* getPostSceneDrawer() const { return m_postSceneDrawer; }
    void setPostSceneDrawer(PostSceneDrawer* drawer) { m_postSceneDrawer = drawer; }
    // Survives changes of scene. The owner calls its enter, exit and cleanup.
    Node* getOverlayNode() const;
    void setOverlayNode(Node* node);

    // ---- keys and resources ----
    void keyBackClicked();
    // Drops textures that nobody holds, and glyphs.
    void purgeCachedData();
    // After the GL surface was lost: makes anew everything that lived in it.
    void restoreSurface();
    // For whoever has drawn without the engine.
    void resetGLState();

    // Ends all scenes and forgets all settings, at once; for tests.
    void reset();

private:
    Director() = default;

    float takeDelta();
    void askFor(Scene* next);
    void changeTop(Scene* scene, bool removesTop);
    void switchScene();
    // Answers the scene that stays on the stage.
    Ref<Scene> endTransition();
    void leaveScene(const Ref<Scene>& scene);
    bool isOnStack(const Scene* scene) const;
    // Ends the objects that were let go, and the textures that waited for their end.
    static void drain();
    void clear();

    std::vector<Ref<Scene>> m_scenes;
    Ref<Scene> m_running;
    Ref<Scene> m_next;
    Ref<Node> m_overlay;
    bool m_hasEnded = false;
    bool m_isActivityTold = false;

    int64_t m_lastFrame = -1;
    int64_t m_nextFrame = 0;
    float m_frameInterval = 1.0f / 60;
    std::optional<float> m_fixedDelta;

    float m_contentScaleFactor = 2;
    std::array<float, 4> m_clearColor{};
    Projection m_projection = Projection::Perspective;
    uint64_t m_windowRevision = 0;
    ProjectionDelegate* m_projectionDelegate = nullptr;
    PostSceneDrawer* m_postSceneDrawer = nullptr;
};

}  // namespace engine
