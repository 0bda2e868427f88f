#pragma once
#include "engine/base/log.h"
#include "engine/files/json.h"
#include "online/PackedSave.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/TitleRequests.h"

// Content that the server keeps as lists of records with an id each, the same for every player ("liveEvents2"). Asked
// for anew each time; false when the server can't be reached, or its list can't be read. A damaged record is left out.
// A long list may be packed like a saved game.
namespace TitleCollections {
template <class Record>
void GetCollection(const std::string& name, Reply<bool, const std::vector<Record>&> answer) {
  Services::Get().backend.Ask(GetTitleData{{name}}, [name, answer](const auto& result) {
    std::vector<Record> records;
    auto found = result.answer.data.find(name);
    if (!result.IsSuccess()) Log::Warning("Error when retrieving collection {0}: {1}", name, result.error.message);
    if (found == result.answer.data.end()) return answer(result.IsSuccess(), records);
    std::vector<AnyJson> texts;
    std::string fault;
    size_t start = found->second.find_first_not_of(" \t\r\n");
    bool isPlain = start != std::string::npos && found->second[start] == '[';
    bool isRead = FromJson(isPlain ? found->second : PackedSave::Unpack(found->second), texts, &fault);
    if (!isRead) Log::Error("[ERROR] The server's {0} can't be read: {1}", name, fault);
    for (const AnyJson& text : texts) {
      Record& record = records.emplace_back();
      if (FromJson(text.text, record, &fault)) {
        AfterReading(TypeOf<Record>(), &record);
        continue;
      }
      Log::Error("[ERROR] {0} of the server's {1} is damaged and left out: {2}", record.id, name, fault);
      records.pop_back();
    }
    answer(isRead, records);
  });
}

// The last one with that id, or none.
template <class Record>
void GetCollectionEntry(const std::string& name, const std::string& id, Reply<bool, const Record*> answer) {
  GetCollection<Record>(name, [id, answer](bool works, const std::vector<Record>& records) {
    auto found = std::find_if(records.rbegin(), records.rend(), [&](const Record& r) { return r.id == id; });
    answer(works, found == records.rend() ? nullptr : &*found);
  });
}
}  // namespace TitleCollections
