#include "framework/ui/particles/LTParticleSystem.h"

#include <random>

#include "engine/FileUtils.h"
#include "engine/Image.h"
#include "engine/TextureCache.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"
#include "framework/core/FileName.h"
#include "framework/ui/particles/ParticleFile.h"

using engine::Point;

namespace lussetBase {
namespace {

using Color = LTParticleSystem::Color;

constexpr float kRadians = 0.017453292f;

// From -1 to 1.
float chance() {
    static std::minstd_rand source{std::random_device()()};
    return std::uniform_real_distribution<float>(-1, 1)(source);
}

float pick(const LTParticleSystem::Range& range) {
    return range.value + range.variance * chance();
}

Color pick(const LTParticleSystem::ColorRange& range) {
    const auto channel = [](float value, float variance) {
        return std::clamp(value + variance * chance(), 0.f, 1.f);
    };
    const Color& value = range.value;
    const Color& variance = range.variance;
    return {channel(value.r, variance.r), channel(value.g, variance.g),
            channel(value.b, variance.b), channel(value.a, variance.a)};
}

// What leads from one colour to another in that time.
Color rate(const Color& from, const Color& to, float time) {
    return {(to.r - from.r) / time, (to.g - from.g) / time, (to.b - from.b) / time,
            (to.a - from.a) / time};
}

uint8_t toByte(float channel) {
    return static_cast<uint8_t>(std::clamp(channel, 0.f, 1.f) * 255);
}

}  // namespace

LTParticleSystem* LTParticleSystem::create(const std::string& file) {
    return engine::makeBy<LTParticleSystem>(&LTParticleSystem::initWithFile, file);
}

LTParticleSystem* LTParticleSystem::create(const Settings& settings, engine::Texture* texture) {
    return engine::make<LTParticleSystem>(settings, texture);
}

LTParticleSystem::Settings LTParticleSystem::readSettings(const ParticleFile& file) {
    const auto range = [&file](const std::string& name, const std::string& variance) {
        return Range{file.number(name), file.number(variance)};
    };
    const auto color = [&file](const std::string& name) {
        return Color{file.number(name + "Red"), file.number(name + "Green"),
                     file.number(name + "Blue"), file.number(name + "Alpha")};
    };
    Settings settings;
    const float count = file.number("maxParticles");
    settings.count = count > 0 && count <= kMaxParticles ? static_cast<int>(count) : 0;
    settings.duration = file.number("duration");
    settings.emitter = file.number("emitterType") == 1 ? Emitter::Radius : Emitter::Gravity;
    settings.source = {file.number("sourcePositionx"), file.number("sourcePositiony")};
    settings.sourceVariance = {file.number("sourcePositionVariancex"),
                               file.number("sourcePositionVariancey")};
    settings.life = range("particleLifespan", "particleLifespanVariance");
    settings.angle = range("angle", "angleVariance");
    settings.startSize = range("startParticleSize", "startParticleSizeVariance");
    settings.endSize = range("finishParticleSize", "finishParticleSizeVariance");
    settings.startSpin = range("rotationStart", "rotationStartVariance");
    settings.endSpin = range("rotationEnd", "rotationEndVariance");
    settings.start = {color("startColor"), color("startColorVariance")};
    // The files have no variance for the middle.
    settings.middle = {color("middleColor"), color("startColorVariance")};
    settings.end = {color("finishColor"), color("finishColorVariance")};
    settings.gravity = {file.number("gravityx"), file.number("gravityy")};
    settings.speed = range("speed", "speedVariance");
    settings.radialAcceleration = range("radialAcceleration", "radialAccelVariance");
    settings.tangentialAcceleration = range("tangentialAcceleration", "tangentialAccelVariance");
    settings.startRadius = range("maxRadius", "maxRadiusVariance");
    settings.endRadius = range("minRadius", "minRadiusVariance");
    settings.turn = range("rotatePerSecond", "rotatePerSecondVariance");
    settings.blending = {
        engine::BlendFactor(static_cast<int>(file.number("blendFuncSource"))),
        engine::BlendFactor(static_cast<int>(file.number("blendFuncDestination")))};
    return settings;
}

bool LTParticleSystem::initWithFile(const std::string& name) {
    std::string text;
    if (!engine::FileUtils::read(name, text)) {
        return false;
    }
    const ParticleFile file(text);
    const std::string picture = file.text("textureFileName");
    engine::Texture* texture = nullptr;
    if (isSafeFileName(picture)) {
        texture = engine::TextureCache::instance().add(picture);
    }
    if (const std::string data = file.data("textureImageData"); !texture && !data.empty()) {
        engine::Image image;
        if (image.init(data, "png") || image.init(data, "tiff")) {
            texture = engine::TextureCache::instance().add(&image, name + ":" + picture);
        }
    }
    return init(readSettings(file), texture);
}

bool LTParticleSystem::init(const Settings& settings, engine::Texture* texture) {
    if (settings.count <= 0 || settings.count > kMaxParticles) {
        return false;
    }
    m_settings = settings;
    m_texture = texture;
    m_quads.resize(settings.count);
    m_particles.clear();
    m_particles.reserve(settings.count);
    scheduleUpdate(1);
    return Node::init();
}

void LTParticleSystem::stopSystem() {
    m_isActive = false;
    m_elapsed = m_settings.duration;
    m_waiting = 0;
}

void LTParticleSystem::resetSystem() {
    m_isActive = true;
    m_elapsed = 0;
    for (Particle& particle : m_particles) {
        particle.life = 0;
    }
}

Point LTParticleSystem::getOrigin() const {
    switch (m_settings.position) {
    case Position::Free: return convertToWorldSpace({});
    case Position::Relative: return getPosition();
    case Position::Grouped: break;
    }
    return {};
}

LTParticleSystem::Particle LTParticleSystem::createParticle() const {
    const Settings& settings = m_settings;
    Particle particle;
    particle.life = std::max(pick(settings.life), 0.f);
    // A particle without a life ends before any of this is used.
    const float life = std::max(particle.life, 1e-6f);
    particle.halfLife = life / 2;
    particle.position = settings.source + Point{settings.sourceVariance.x * chance(),
                                                settings.sourceVariance.y * chance()};
    particle.color = pick(settings.start);
    particle.middle = pick(settings.middle);
    const Color end = pick(settings.end);
    particle.colorDelta = rate(particle.color, particle.middle, particle.halfLife);
    particle.secondDelta = rate(particle.middle, end, particle.halfLife);
    particle.size = std::max(pick(settings.startSize), 0.f);
    if (settings.endSize.value != kSameAsStart) {
        particle.sizeDelta = (std::max(pick(settings.endSize), 0.f) - particle.size) / life;
    }
    particle.rotation = pick(settings.startSpin);
    particle.rotationDelta = (pick(settings.endSpin) - particle.rotation) / life;
    particle.start = getOrigin();
    particle.angle = pick(settings.angle) * kRadians;
    if (settings.emitter == Emitter::Radius) {
        particle.radius = pick(settings.startRadius);
        if (settings.endRadius.value != kSameAsStart) {
            particle.radiusDelta = (pick(settings.endRadius) - particle.radius) / life;
        }
        particle.turn = pick(settings.turn) * kRadians;
    } else {
        particle.velocity =
            Point{std::cos(particle.angle), std::sin(particle.angle)} * pick(settings.speed);
        particle.radialAcceleration = pick(settings.radialAcceleration);
        particle.tangentialAcceleration = pick(settings.tangentialAcceleration);
    }
    return particle;
}

void LTParticleSystem::emit(float dt) {
    const auto total = static_cast<size_t>(m_settings.count);
    if (m_settings.life.value > 0) {
        const float period = m_settings.life.value / static_cast<float>(total);
        if (m_particles.size() < total) {
            m_waiting += dt;
        }
        while (m_particles.size() < total && m_waiting > period) {
            m_particles.push_back(createParticle());
            m_waiting -= period;
        }
    }
    m_elapsed += dt;
    if (m_settings.duration != kForever && m_settings.duration < m_elapsed) {
        stopSystem();
    }
}

void LTParticleSystem::move(Particle& particle, float dt) const {
    if (m_settings.emitter == Emitter::Radius) {
        particle.angle += particle.turn * dt;
        particle.radius += particle.radiusDelta * dt;
        particle.position =
            Point{-std::cos(particle.angle), -std::sin(particle.angle)} * particle.radius;
    } else {
        const float length = particle.position.length();
        const Point radial = length > 0 ? particle.position / length : Point();
        const Point tangential{-radial.y, radial.x};
        particle.velocity += (radial * particle.radialAcceleration +
                              tangential * particle.tangentialAcceleration + m_settings.gravity) *
                             dt;
        particle.position += particle.velocity * dt;
    }
    if (particle.halfLife > 0 && particle.life < particle.halfLife) {
        particle.halfLife = 0;
        particle.color = particle.middle;
        particle.colorDelta = particle.secondDelta;
    }
    particle.color.r += particle.colorDelta.r * dt;
    particle.color.g += particle.colorDelta.g * dt;
    particle.color.b += particle.colorDelta.b * dt;
    particle.color.a += particle.colorDelta.a * dt;
    particle.size = std::max(particle.size + particle.sizeDelta * dt, 0.f);
    particle.rotation += particle.rotationDelta * dt;
}

void LTParticleSystem::update(float dt) {
    if (m_isActive) {
        emit(dt);
    }
    if (!isVisible()) {
        return;
    }
    const bool hadParticles = !m_particles.empty();
    const Point origin = getOrigin();
    const std::span<engine::Quad> quads = m_quads.edit();
    for (size_t i = 0; i < m_particles.size();) {
        Particle& particle = m_particles[i];
        particle.life -= dt;
        if (particle.life > 0) {
            move(particle, dt);
            fillQuad(quads[i++], particle, origin);
        } else {
            particle = m_particles.back();
            m_particles.pop_back();
        }
    }
    if (hadParticles && m_particles.empty() && m_isRemovedAtEnd) {
        unscheduleUpdate();
        removeFromParent();
    }
}

void LTParticleSystem::fillQuad(engine::Quad& quad, const Particle& particle, Point origin) const {
    const bool isGrouped = m_settings.position == Position::Grouped;
    const Point place =
        isGrouped ? particle.position : particle.position - (origin - particle.start);
    const Color& color = particle.color;
    const float factor = m_settings.blending == engine::Blending::kPremultiplied ? color.a : 1;
    engine::setColor(quad, {toByte(color.r * factor), toByte(color.g * factor),
                            toByte(color.b * factor), toByte(color.a)});
    engine::setTexCoords(quad, 0, 0, 1, 1);
    const float half = particle.size / 2;
    const float cosine = std::cos(-particle.rotation * kRadians);
    const float sine = std::sin(-particle.rotation * kRadians);
    const auto put = [&](engine::Vertex& corner, float u, float v) {
        corner.x = u * cosine - v * sine + place.x;
        corner.y = u * sine + v * cosine + place.y;
    };
    put(quad.bottomLeft, -half, -half);
    put(quad.bottomRight, half, -half);
    put(quad.topLeft, -half, half);
    put(quad.topRight, half, half);
}

void LTParticleSystem::draw() {
    if (m_particles.empty()) {
        return;
    }
    engine::ProgramCache& programs = engine::ProgramCache::instance();
    engine::Program* program =
        m_texture ? programs.forTextures(m_texture->getFormat()) : programs.forColors();
    engine::Renderer::instance().draw(
        m_quads.place(getWorldMatrix(), getWorldRevision()).first(m_particles.size()),
        {m_texture, program, m_settings.blending});
}

}  // namespace lussetBase
