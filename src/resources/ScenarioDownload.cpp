/*
 * Downloads one scenario with the files it uses, one request at a time. start() asks the server
 * for the folder, receiveFolder() chooses the place on the device and fetches the text, and
 * receiveText() gathers file names from it. fetchNext() and receiveFile() then take turns until
 * m_pending is empty, while animations add their pictures to it. Last, split movies are joined. A
 * failure on the way leads to end(), which tells the delegate.
 */
#include "resources/ScenarioDownload.h"

#include <algorithm>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/core/Directory.h"
#include "framework/core/FileName.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/LTStorage.h"
#include "framework/core/TextTools.h"
#include "framework/core/WeakPointer.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/ui/animation/LTSSBinaryLoader.h"
#include "net/http/HttpStatus.h"
#include "net/http/RZHttpAgent.h"
#include "resources/ContainerStore.h"
#include "resources/UtilityForScript.h"
#include "sound/SoundManager.h"
#include "text/common.h"

using lussetBase::LTStorage;

namespace {

constexpr const char* kContainerEnding = ".nty";
constexpr std::string_view kFirstPart = ".00";
// A story that never comes right must not keep the player from what lies behind it.
constexpr int kAbortOrRetry = POPUP_BUTTON_ABORT | POPUP_BUTTON_RETRY;

// Each sound engine has files of its own.
std::string soundFileFor(const std::string& name) {
    // Names are translated only when a file is looked up or fetched; m_files, m_known and
    // m_pending keep them as the text or the animation gives them.
    return SoundManager::getCurrentEngine() == SoundManager::ENGINE_KIT
               ? UtilityForKorvel::convertFilenameOgg2Awb(name)
               : name;
}

bool isAnimation(std::string name) {
    // tolower() is undefined for negative values, which a plain char may have for bytes above 127.
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
    return name.find(".ssd") != name.npos;
}

}  // namespace

ScenarioDownload::ScenarioDownload(std::string name, int64_t areaId,
                                   const ScenarioDelegate& delegate,
                                   std::shared_ptr<const Sizes> sizes)
    : m_name(std::move(name)), m_areaId(areaId), m_delegate(delegate), m_sizes(std::move(sizes)) {}

// Counts the files that are no longer pending, so the one being fetched is already included: of 10
// files with 4 pending, 6 are counted. Pictures that only an animation names are not in m_files
// and change neither number.
void ScenarioDownload::getProgress(int* counted, int* total) const {
    *total = static_cast<int>(m_files.size());
    *counted = static_cast<int>(std::ranges::count_if(
        m_files, [this](const std::string& file) { return !m_pending.contains(file); }));
}

void ScenarioDownload::end(bool isSuccess) {
    DownloadScenarioResourcesCallbackMessage message{isSuccess};
    // The message lives only as long as this call, so the delegate must copy what it wants to
    // keep.
    std::exchange(m_delegate, {})(&message);
}

// Passes the answer to the given member function together with the name it was asked for. An error
// ends the whole download. The callbacks are tied to this object's life, as an answer may come
// after the screen has dropped it.
void ScenarioDownload::send(int tag, Receive receive, const std::string& name) {
    RZHttpAgent::getInstance().startRequest(
        tag,
        whileAlive(this, [this, receive, name](
                             const RZHttpResponse& response) { (this->*receive)(name, response); }),
        [giveUp = whenGivenUp()](const RZHttpError&) { giveUp(POPUP_BUTTON_ABORT); });
}

RZHttpAgent::PopupCallback ScenarioDownload::whenGivenUp() {
    // The button doesn't matter: whenever this callback is reached, the download has failed.
    return whileAlive(this, [this](POPUP_BUTTON_TYPE) { end(false); });
}

// ---- where the scenario lies ----

void ScenarioDownload::start() {
    // The name becomes part of an address and of a path, so a bad one ends here, with the delegate
    // called before start() returns.
    if (!isSafeFileName(m_name)) {
        end(false);
        return;
    }
    RZHttpAgent& agent = RZHttpAgent::getInstance();
    const int tag =
        agent.createPostRequest(KorvelCommon::m_host_app + KorvelCommon::m_scenario_dir_path,
                                rizud::alt_json::jsonObject({{"area_id", m_areaId}}));
    agent.setStatusCodeErrorHandlingType(tag, HTTP_STATUS_BUSY, HTTPERROR_HANDLING_SELECT);
    send(tag, &ScenarioDownload::receiveFolder);
}

void ScenarioDownload::receiveFolder(const std::string&, const RZHttpResponse& response) {
    const ServerObject reply(response.json());
    m_address = reply.text("scenario_resource_uri") + '/' + reply.text("scenario_resource_path");
    // If both texts are empty, only the slash between them is left: the server has named no
    // folder.
    if (m_address == "/") {
        RZHttpAgent::getInstance().showResultPopup(
            response.getTag(), rzresource::common::CONNECTION_RETRY_1.get(),
            rzresource::common::CONNECTION_RETRY_2.get(), kAbortOrRetry, whenGivenUp());
        return;
    }
    // Sets m_folder, which store() needs when the text arrives.
    prepareCacheFolder(static_cast<int32_t>(reply.integer("scenario_resource_version")));
    fetch(m_name + ".txt", &ScenarioDownload::receiveText);
}

// Of areas with a version the newest one stays; the others serve only once.
void ScenarioDownload::prepareCacheFolder(int version) {
    const std::string all = ContainerStore::folder(KorvelCommon::m_scenario_cache_dir);
    const std::string once = all + "0/";
    // Happens for every scenario, so files without a version don't outlast the next download.
    ContainerStore::removeFolder(once);
    // Area 12 with version 3 gets "12/3/" below the cache folder, and version 0 gets "0/".
    m_folder =
        version == 0 ? once : all + std::to_string(m_areaId) + '/' + std::to_string(version) + '/';
    // A folder that doesn't exist yet means a new version or another area. The whole cache goes
    // then, so at most one area and version is kept; an existing folder stays for isThere() to
    // find.
    if (version != 0 && !lussetBase::IO::Directory::getIMP()->exists(m_folder)) {
        ContainerStore::removeFolder(all);
    }
}

// ---- its files ----

void ScenarioDownload::fetch(const std::string& name, Receive receive) {
    RZHttpAgent& agent = RZHttpAgent::getInstance();
    // The ending is added to the full name: "a.txt" is fetched as "a.txt.nty".
    const int tag = agent.createGetRequest(m_address + '/' + name + kContainerEnding);
    agent.setDownload(tag);
    send(tag, receive, name);
}

bool ScenarioDownload::store(const std::string& name, const RZHttpResponse& response) {
    // The file has to be saved before it can be attached. If only the attaching fails, the saved
    // file stays in the folder.
    return ContainerStore::save(m_folder, name + kContainerEnding, response.getResponseBody()) &&
           m_held.addFile(m_folder + name + kContainerEnding);
}

void ScenarioDownload::receiveText(const std::string& name, const RZHttpResponse& response) {
    std::string text;
    // The text is read by its bare name, which works only after store() has attached its
    // container.
    if (!store(name, response) ||
        LTStorage::readToBuffer(name, lussetBase::STORAGE_READ, text) < 0) {
        RZHttpAgent::getInstance().showUnexpectedErrorPopup(response.getTag(), kAbortOrRetry,
                                                            whenGivenUp());
        return;
    }
    UtilityForScript::samplingFilenameFromScenarioText(m_files, text);
    m_files.insert(m_name + ".sc");
    m_files.insert("scenario_ui_frame.png");
    // These names come out of a downloaded text. Those that could lead out of the folder have to
    // go before require() and fetch() build paths and addresses from them.
    std::erase_if(m_files, std::not_fn(isSafeFileName));
    // All names are registered before the first is fetched, so the download size covers them from
    // the start; only pictures of animations add to it later.
    std::ranges::for_each(m_files, std::bind_front(&ScenarioDownload::require, this));
    fetchNext();
}

// More than a question: a container left in m_folder is attached on the way, and counts only if
// the pool then knows the file. Nothing is downloaded.
bool ScenarioDownload::isThere(const std::string& file) {
    using lussetBase::util::GlobalNtyPool;
    const std::string stored = m_folder + file + kContainerEnding;
    return GlobalNtyPool::isContainsName(file) ||
           LTStorage::exists(file, lussetBase::STORAGE_ASSET | lussetBase::STORAGE_CACHE) >= 0 ||
           // An earlier run of the game may have fetched it.
           (lussetBase::IO::Directory::getIMP()->exists(stored) && m_held.addFile(stored) &&
            GlobalNtyPool::isContainsName(file));
}

void ScenarioDownload::require(const std::string& name) {
    // A name stays known after it has left m_pending, so a picture that two animations share is
    // handled once.
    if (!m_known.insert(name).second) {
        return;
    }
    // Pending even if the file is there, because fetchNext() still has to look into a present
    // animation for its pictures.
    m_pending.insert(name);
    const std::string file = soundFileFor(name);
    if (isThere(file)) {
        return;
    }
    // A file without a listed size is fetched all the same but adds nothing to the total.
    if (const auto size = m_sizes->find(file + kContainerEnding); size != m_sizes->end()) {
        m_downloadSize += size->second;
    }
}

void ScenarioDownload::fetchNext() {
    while (!m_pending.empty()) {
        // The name leaves the set before its request goes out, so receiveFile() only has to call
        // fetchNext() again. Files that are there are passed over in this loop, and names that
        // their animations add are picked up by it too.
        const std::string file = soundFileFor(m_pending.extract(m_pending.begin()).value());
        if (!isThere(file)) {
            fetch(file, &ScenarioDownload::receiveFile);
            return;
        }
        // An earlier attempt may have ended before its pictures were there.
        requireImagesOf(file);
    }
    joinSplitFiles();
}

void ScenarioDownload::receiveFile(const std::string& name, const RZHttpResponse& response) {
    if (!store(name, response)) {
        RZHttpAgent::getInstance().showUnexpectedErrorPopup(response.getTag(), kAbortOrRetry,
                                                            whenGivenUp());
        return;
    }
    // Has to come before fetchNext(), which would otherwise find nothing pending after a last
    // animation and finish without its pictures.
    requireImagesOf(name);
    fetchNext();
}

void ScenarioDownload::requireImagesOf(const std::string& file) {
    // An animation that can't be loaded adds no pictures and doesn't end the download.
    if (const auto animation = isAnimation(file) ? LTSSBinaryLoader::loadFromFile(file) : nullptr) {
        for (const std::string& image : animation->getImageFiles()) {
            if (isSafeFileName(image)) {
                require(image);
            }
        }
    }
}

void ScenarioDownload::joinSplitFiles() {
    for (const std::string& file : m_files) {
        // Only the first part counts, so each movie is added once, under the name without the
        // ending: "a.mp4.00" gives "a.mp4".
        if (file.ends_with(kFirstPart)) {
            m_held.addMovie(file.substr(0, file.size() - kFirstPart.size()));
        }
    }
    // Called even if no file was split, as splitFilesJoined() is the only way on from here.
    m_held.load({this, &ScenarioDownload::splitFilesJoined});
}
