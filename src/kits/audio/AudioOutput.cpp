/*
 * Feeds the mixer's output to an SDL audio device, which asks for each block from a thread of its
 * own. Opening tries the default driver first and then SDL's dummy driver, which takes samples
 * without playing them, so that voices still advance and end. One device id serves all calls, and
 * zero means closed.
 */
#include "kits/audio/AudioOutput.h"

#include <SDL.h>
#include <dlfcn.h>

#include "framework/core/Log.h"
#include "kits/audio/Mixer.h"

namespace kits {

namespace {

constexpr int kFramesAtOnce = 512;

SDL_AudioDeviceID g_device = 0;

void mix(void*, Uint8* bytes, int size) {
    // A stereo frame takes 8 bytes, so a block of 4096 bytes is 512 frames.
    Mixer::instance().mix(reinterpret_cast<float*>(bytes), size / (2 * sizeof(float)));
}

void sayNothing(const char*, int, const char*, int, const char*, ...) {}

// Without a sound card a desktop's sound library complains in nine lines of its own.
void silenceLibrary() {
    using Handler = void (*)(const char* file, int line, const char* function, int error,
                             const char* format, ...);
    // The handle stays open, which keeps the library and the handler set in it loaded.
    if (void* const library = dlopen("libasound.so.2", RTLD_LAZY)) {
        if (void* const set = dlsym(library, "snd_lib_error_set_handler")) {
            reinterpret_cast<int (*)(Handler)>(set)(sayNothing);
        }
    }
}

SDL_AudioDeviceID openDevice(const char* driver) {
    if (SDL_AudioInit(driver) != 0) {
        return 0;
    }
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::kRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = kFramesAtOnce;
    wanted.callback = mix;
    // With no changes allowed, SDL converts for the hardware and the callback can rely on this
    // format.
    return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
}

}  // namespace

bool AudioOutput::open() {
    if (!isOpen()) {
        silenceLibrary();
        g_device = openDevice(nullptr);
    }
    if (!isOpen()) {
        logMessage(LogLevel::Info, "AudioOutput", "no sound card: %s", SDL_GetError());
        g_device = openDevice("dummy");
    }
    // SDL opens devices paused; without this the callback would not run.
    setPaused(false);
    return isOpen();
}

bool AudioOutput::isOpen() {
    return g_device != 0;
}

void AudioOutput::close() {
    if (isOpen()) {
        SDL_CloseAudioDevice(g_device);
        SDL_AudioQuit();
        g_device = 0;
    }
}

void AudioOutput::setPaused(bool isPaused) {
    if (isOpen()) {
        SDL_PauseAudioDevice(g_device, isPaused);
    }
}

}  // namespace kits
