#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"
#include "engine/Texture.h"
#include "engine/gl/Blending.h"
#include "engine/gl/Quad.h"

class ParticleFile;

namespace lussetBase {

// Emits particles whose colour goes from a start over a middle to an end.
class LTParticleSystem : public engine::Node {
public:
    // A file may ask for no more.
    static constexpr int kMaxParticles = 10000;
    static constexpr float kForever = -1;
    // As the end of a size or radius: the same as its start.
    static constexpr float kSameAsStart = -1;

    struct Color {
        float r = 0;
        float g = 0;
        float b = 0;
        float a = 0;
    };
    // What a new particle gets: somewhere around a value.
    struct Range {
        float value = 0;
        float variance = 0;
    };
    struct ColorRange {
        Color value;
        Color variance;
    };
    enum class Emitter { Gravity, Radius };
    // Whether particles stay where they are when the system moves, move with it but not with its
    // parents, or belong to it.
    enum class Position { Free, Relative, Grouped };

    struct Settings {
        int count = 0;
        float duration = kForever;
        Emitter emitter = Emitter::Gravity;
        Position position = Position::Free;
        engine::Point source;
        engine::Point sourceVariance;
        Range life;
        Range angle;  // degrees, counter-clockwise
        Range startSize;
        Range endSize;
        Range startSpin;
        Range endSpin;
        ColorRange start;
        ColorRange middle;
        ColorRange end;
        // Of the gravity emitter.
        engine::Point gravity;
        Range speed;
        Range radialAcceleration;
        Range tangentialAcceleration;
        // Of the radius emitter.
        Range startRadius;
        Range endRadius;
        Range turn;  // degrees a second
        engine::Blending blending = engine::Blending::kPremultiplied;
    };

    // Null when there is no such file, or it asks for no or for too many particles.
    static LTParticleSystem* create(const std::string& file);
    static LTParticleSystem* create(const Settings& settings, engine::Texture* texture);

    bool initWithFile(const std::string& file);
    bool init(const Settings& settings, engine::Texture* texture);
    using Node::init;

    const Settings& getSettings() const { return m_settings; }
    void setPositionType(Position type) { m_settings.position = type; }
    // Leaves its parent with the last particle.
    void setAutoRemove(bool isOn) { m_isRemovedAtEnd = isOn; }
    bool isActive() const { return m_isActive; }
    void startSystem() { m_isActive = true; }
    void stopSystem();
    // Begins anew; the particles that live end.
    void resetSystem();
    size_t getParticleCount() const { return m_particles.size(); }
    // Of a living particle.
    const Color& getColor(size_t particle) const { return m_particles[particle].color; }
    float getSize(size_t particle) const { return m_particles[particle].size; }

    void update(float dt) override;
    void draw() override;

private:
    struct Particle {
        engine::Point position;
        engine::Point start;  // where the system was
        Color color;
        Color middle;
        Color colorDelta;  // a second
        Color secondDelta;
        float size = 0;
        float sizeDelta = 0;
        float rotation = 0;
        float rotationDelta = 0;
        float life = 0;
        float halfLife = 0;  // 0 in the second half
        engine::Point velocity;
        float radialAcceleration = 0;
        float tangentialAcceleration = 0;
        float angle = 0;  // radians
        float turn = 0;
        float radius = 0;
        float radiusDelta = 0;
    };

    static Settings readSettings(const ParticleFile& file);
    Particle createParticle() const;
    engine::Point getOrigin() const;
    void emit(float dt);
    void move(Particle& particle, float dt) const;
    void fillQuad(engine::Quad& quad, const Particle& particle, engine::Point origin) const;

    Settings m_settings;
    engine::Ref<engine::Texture> m_texture;
    std::vector<Particle> m_particles;
    engine::QuadBuffer m_quads;
    float m_elapsed = 0;
    float m_waiting = 0;
    bool m_isActive = true;
    bool m_isRemovedAtEnd = false;
};

}  // namespace lussetBase
