/*
 * Checks that a process can end soundly while detached threads are still saving containers in an
 * endless loop.
 */
#include "resources/ContainerStore.h"

#include <thread>

#include "framework/core/KorvelCommon.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/EndOfProcess.h"

namespace {

TEST(ContainerStoreTest, LetsTransfersGoOnUntilTheProcessHasEnded) {
    const auto transfer = [] {
        const DeviceStorage device;
        const std::string folder = ContainerStore::folder(KorvelCommon::m_res_cache_dir);
        for (const char* name : {"1.nty", "2.nty", "3.nty", "4.nty"}) {
            // Folder and name are captured by value because the detached threads go on after this
            // function and its locals are gone.
            std::thread([folder, name] {
                while (true) {
                    static_cast<void>(ContainerStore::save(folder, name, "container"));
                }
            }).detach();
        }
        // Gives the threads time to be in the midst of saving when the end comes.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    };
    for (int i = 0; i < 4; ++i) {
        expectSoundEndAfter(transfer);
    }
}

}  // namespace
