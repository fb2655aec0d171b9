#include "sample/resources/PictureStore.h"

#include <stdexcept>

#include "framework/core/TextFormat.h"
#include "sample/resources/Containers.h"

namespace fs = std::filesystem;

namespace {

// The same in every run and build, unlike std::hash.
uint64_t hashOf(std::string_view text, uint64_t hash = 14695981039346656037u) {
    for (const unsigned char c : text) {
        hash = (hash ^ c) * 1099511628211u;
    }
    return hash;
}

}  // namespace

PictureStore::PictureStore(fs::path folder, std::string_view base)
    : m_folder(std::move(folder)), m_base(hashOf(base)) {
    fs::create_directories(m_folder);
}

PictureStore::~PictureStore() {
    for (const auto& file : fs::directory_iterator(m_folder)) {
        if (!m_used.contains(file.path().filename())) {
            fs::remove(file.path());
        }
    }
}

std::string PictureStore::get(std::string_view recipe,
                              const std::function<engine::Image*()>& paint) {
    const std::string name =
        formatText("%016llx.png", static_cast<unsigned long long>(hashOf(recipe, m_base)));
    const fs::path path = m_folder / name;
    if (m_used.insert(name).second && !fs::exists(path)) {
        // Saved whole or not at all, so a run that is broken off leaves no half picture.
        if (!paint()->saveToPng(path)) {
            throw std::runtime_error("Can't write " + path.string());
        }
        engine::drainAutoreleasePool();
    }
    return readWhole(path);
}
