/*
 * Runs two loading jobs in steps. One builds a single player per update; the other lists the
 * pictures of its requests at the start and then loads them as a chain, in which each finished
 * picture starts the next. Both report through a callback, and isDone() turns true once the list
 * is used up or a cancel has taken effect.
 */
#include "framework/ui/sequence/SSLoadWorkers.h"

#include "engine/FileUtils.h"
#include "engine/Image.h"
#include "engine/ImageDecoders.h"
#include "engine/TextureCache.h"
#include "framework/platform/BackgroundWork.h"

using lussetApp::util::WNScheduler;

void SSPlayerLoadWorker::update(WNScheduler*, float) {
    if (isDone(nullptr)) {
        return;
    }
    // Advanced before the callback, so isDone() is already true while the last player is handed
    // over.
    const size_t index = m_next++;
    const SSPlayerRequest& request = m_requests[index];
    m_loaded(index, SSPlayer::create(request.file, request.imageFolder, 0, request.replacements));
}

void SSTextureLoadWorker::start(WNScheduler*) {
    for (const SSPlayerRequest& request : m_requests) {
        const auto sequence = SSSequenceFiles::load(request.file);
        if (!sequence) {
            continue;
        }
        for (const int index : sequence->getUsedImages()) {
            if (index < 0 || size_t(index) >= sequence->getImages().size()) {
                continue;
            }
            const std::string& name = sequence->getImages()[index];
            const auto replacement = request.replacements.find(name);
            m_pictures.push_back(replacement == request.replacements.end() ? name
                                                                           : replacement->second);
        }
    }
    loadNext();
}

void SSTextureLoadWorker::loadNext() {
    // Falls only when the queue is empty, so isDone() stays false between two pictures.
    m_isLoading = !m_pictures.empty();
    if (!m_isLoading) {
        return;
    }
    std::string name = std::move(m_pictures.front());
    m_pictures.pop_front();
    // Captures the name by value and no member, because it runs on another thread.
    const auto decode = [name] {
        std::string bytes;
        engine::Image::Decoded picture;
        if (engine::FileUtils::read(name, bytes)) {
            engine::decodePng(bytes, picture) || engine::decodeJpeg(bytes, picture);
        }
        return picture;
    };
    runInBackground(decode, whileAlive(this, [this, name](engine::Image::Decoded picture) {
                        if (auto* const image = engine::make<engine::Image>(std::move(picture))) {
                            engine::TextureCache::instance().add(image, name);
                        }
                        // Told even when no image could be made. After a cancel the queue is
                        // empty, so loadNext() then ends the job.
                        m_loaded(name);
                        loadNext();
                    }));
}

bool SSTextureLoadWorker::requestCancel(WNScheduler*) {
    m_pictures.clear();
    return !m_isLoading;
}
