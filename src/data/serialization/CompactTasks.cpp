/*
 * Turns a game's running tasks and skill choices into compact bytes and back. Each list opens with
 * a count, and an entry that can't be written still leaves one marker byte, so the count stays
 * true. Nothing in the bytes names a field: reader and writer must handle the same fields in the
 * same order. Owners are stored as one-byte indexes from Entities, which has to give both
 * directions the same numbering.
 */
#include "data/serialization/ByteCodes.h"
#include "data/serialization/CompactSave.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"

// Timed tasks, and skills that wait to be chosen.

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::Task;

namespace {
// These share one byte with the task's type, which has the low four bits: a task of type 3 on one
// entity, started at once, gives 128 + 64 + 3 = 195.
enum { SAME_ENTITY = 128, STARTED_AT_ONCE = 64, AUTO = 32, SHORT = 16 };
// Stands where a task's flags or a fighter's index would, so neither may take this value.
constexpr int SKIPPED = 255;
// Lengths below this go into two bytes, and 65535 itself already takes four.
constexpr double SHORT_LENGTH = 65535;

void SerializeTask(ByteWriter& out, const Task& task, uint8_t source, uint8_t target) {
  double length = std::clamp(task.lengthInSeconds, 0.0, double(UINT32_MAX));
  // A start up to a second from the creation counts as the same moment. It is then not written,
  // and reads back as the creation date.
  bool startedAtOnce = std::abs((task.startDate - task.creationDate).TotalSeconds()) <= 1;
  out.Byte((source == target ? SAME_ENTITY : 0) | (startedAtOnce ? STARTED_AT_ONCE : 0) |
           (task.autoComplete ? AUTO : 0) | (length < SHORT_LENGTH ? SHORT : 0) | (int(task.type) & 15));
  // The fraction of a second is dropped: 90.7 is stored as 90.
  length < SHORT_LENGTH ? out.UShort(int64_t(length)) : out.Put(uint32_t(length));
  out.Byte(int(task.status));
  out.Coded(task.propertyId, &ByteCodes::GetByteCodeForTask);
  out.Date(task.creationDate);
  if (!startedAtOnce) out.Date(task.startDate);
  out.Byte(source);
  if (source != target) out.Byte(target);
}

template <class Enum>
Enum Checked(int value) {
  // Works for enums numbered from 0 without gaps. The callers pass a masked value or a byte, so it
  // can't be negative.
  if (value >= int(TypeOf<Enum>().names.size())) throw std::runtime_error("a task has no known kind or status");
  return Enum(value);
}

// The caller has already read the flags byte, as it must look for SKIPPED first. Task ids are not
// stored, so each load gives new ones.
std::shared_ptr<Task> DeserializeTask(ByteReader& in, int flags, const CompactSave::Entities& entities) {
  auto task = std::make_shared<Task>();
  task->id = NewGuid();
  task->autoComplete = flags & AUTO;
  task->type = Checked<TaskTypes>(flags & 15);
  task->lengthInSeconds = flags & SHORT ? in.UShort() : in.Get<uint32_t>();
  task->status = Checked<Status>(in.Byte());
  task->propertyId = in.Coded(&ByteCodes::GetTaskForByteCode);
  task->creationDate = in.Date();
  task->startDate = flags & STARTED_AT_ONCE ? task->creationDate : in.Date();
  // The source is read before the target, since declarators are initialised from left to right.
  uint8_t source = in.Byte(), target = flags & SAME_ENTITY ? source : in.Byte();
  task->sourceId = entities.GetEntityIDFromIndex(source);
  task->targetId = entities.GetEntityIDFromIndex(target);
  return task;
}
}  // namespace

// Production is not kept: the city starts it anew.
void CompactSave::SerializeTaskManager(ByteWriter& out, const GameData& game, const Entities& entities) {
  std::vector<const Task*> tasks;
  // The tasks are gathered first because the count precedes them, and it has two bytes: no more
  // than 65535 go in.
  for (auto& [id, task] : game.taskSaveGame.activeTasks)
    if (task->type != TaskTypes::PRODUCTION && tasks.size() < UINT16_MAX) tasks.push_back(task.get());
  out.UShort(int64_t(tasks.size()));
  // An empty id becomes 0 and is no failure; an unknown one gives nothing, and its task is
  // skipped.
  auto indexOf = [&](const std::string& id) { return id.empty() ? uint8_t(0) : entities.IndexOf(id); };
  for (const Task* task : tasks) {
    auto source = indexOf(task->sourceId), target = indexOf(task->targetId);
    if (source && target) {
      SerializeTask(out, *task, *source, *target);
      continue;
    }
    Log::Error("Unable for find either the source: {0} or target: {1}", task->sourceId, task->targetId);
    out.Byte(SKIPPED);
  }
}

void CompactSave::DeserializeTaskManager(ByteReader& in, GameData& game, const Entities& entities) {
  // Filled aside and moved in at the end, so a throw halfway leaves the game's own tasks as they
  // were.
  Veltrin::TaskManaging::TaskManagerData::Tasks tasks;
  for (int left = in.UShort(); left > 0; --left) {
    int flags = in.Byte();
    if (flags == SKIPPED) continue;
    auto task = DeserializeTask(in, flags, entities);
    tasks[task->id] = task;
  }
  game.taskSaveGame.activeTasks = std::move(tasks);
}

void CompactSave::SerializePendingSkills(ByteWriter& out, const GameData& game, const Entities& entities) {
  out.Byte(game.pendingSkillsLevel);
  // The loop goes by the number that Count returns, not by the size of the map, so that entries
  // and count agree.
  size_t left = out.Count(game.pendingSkillsToSelect.size());
  for (auto& [id, skills] : game.pendingSkillsToSelect) {
    if (left-- == 0) return;
    // The fighter still to be hired is known by index 0 instead of a place among the entities.
    bool isPending = game.pendingFighterToHire && game.pendingFighterToHire->id == id;
    auto index = isPending ? uint8_t(0) : entities.IndexOf(id);
    if (!index || skills.empty()) {
      Log::Error(index ? "No skills to write for fighter with ID: {0}" : "Unable to find fighter with ID: {0}", id);
      out.Byte(SKIPPED);
      continue;
    }
    out.Byte(*index);
    size_t count = out.Count(skills.size());
    for (size_t i = 0; i < count; ++i) out.Coded(skills[i], &ByteCodes::GetByteCodeForSkill);
  }
}

void CompactSave::DeserializePendingSkills(ByteReader& in, GameData& game, const Entities& entities) {
  game.pendingSkillsLevel = in.Byte();
  game.pendingSkillsToSelect.clear();
  for (int left = in.Byte(); left > 0; --left) {
    int index = in.Byte();
    if (index == SKIPPED) continue;
    // Index 0 finds its fighter only if pendingFighterToHire was loaded before this call.
    bool isPending = index == 0 && game.pendingFighterToHire;
    std::string id = isPending ? game.pendingFighterToHire->id : entities.GetEntityIDFromIndex(size_t(index));
    // The skills are read even when the fighter turns out unknown, or the next entry would start
    // at the wrong byte.
    std::vector<std::string> skills(in.Byte());
    for (std::string& skill : skills) skill = in.Coded(&ByteCodes::GetSkillForByteCode);
    std::erase(skills, "");
    if (!skills.empty() && !id.empty()) game.pendingSkillsToSelect[id] = std::move(skills);
  }
}
