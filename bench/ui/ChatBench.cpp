// One more line comes to a chat of 1,000.

#include <benchmark/benchmark.h>

#include "db/user/KorvelDatabase.h"
#include "scenes/social/ChatList.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/SampleResources.h"

namespace {

// Shows a chat of 1,000 messages again after its oldest has given way to a newer one. line() makes
// a message whose key, time and text come from its number; addLine() keeps the messages in the
// order of their numbers and hands the whole list to show() each time.
std::shared_ptr<const RoomMessage> line(int number) {
    const std::string text = "次の島で会いましょう。" + std::to_string(number);
    auto message = std::make_shared<RoomMessage>();
    message->key = std::to_string(number);
    message->createdAt = number;
    message->json = JsonTree(R"({"character_id":1,"user_name":"みなと","text":")" + text + "\"}");
    return message;
}

void addLine(benchmark::State& state) {
    const MasterDatabases master;
    PlayerDatabase player;
    player.open<korveldb::KorvelDatabase>("user");
    const SampleResources resources;
    LiveRoom::Messages messages;
    for (int i = 0; i < 1000; ++i) {
        messages.push_back(line(i));
    }
    const engine::Ref<ChatList> list = ChatList::create({298, 416}, [](const std::string&) {});
    list->show(messages);
    for (auto _ : state) {
        messages.erase(messages.begin());
        // One was dropped before, so the length stays at 1,000: first 0 goes and 999 is followed
        // by 1000.
        messages.push_back(line(static_cast<int>(messages.back()->createdAt) + 1));
        list->show(messages);
    }
}
BENCHMARK(addLine)->Unit(benchmark::kMillisecond);

}  // namespace
