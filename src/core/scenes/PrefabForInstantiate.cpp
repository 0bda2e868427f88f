/*
 * Reads the manager tables, then makes the listed components that the world lacks. A row passes
 * from type lookup to object, component, keeping and an optional operation before the next row
 * begins, so later managers find the earlier ones set up.
 */
#include "core/scenes/PrefabForInstantiate.h"

#include "core/Singleton.h"
#include "engine/files/assets.h"
#include "engine/world/scenes.h"

// Under the game's root, or by itself at the top.
ENUM(ManagerPlace, uint8_t, Root, Scene, Kept)

namespace {
struct ManagerRow {
  std::string component;
  std::string name;  // of its object; none: the component's
  ManagerPlace place = ManagerPlace::Root;
  std::string then;  // an operation that is called once it is made
  DESCRIBED(ManagerRow)
};
DESCRIBE(ManagerRow) { FIELDS(component, name, place, then); }

bool Exists(const Type& type) {
  auto all = World::Get().FindAll<Component>();
  return std::any_of(all.begin(), all.end(), [&](Component* c) { return c->GetType().Is(type); });
}

Component& GetOrAdd(Object& object, const Type& type) {
  // The object may come with the component and its settings already; a second one would stand
  // beside it unset.
  for (auto& c : object.Components())
    if (c->GetType().Is(type)) return *c;
  return object.AddComponent(std::unique_ptr<Component>(static_cast<Component*>(type.create().release())));
}
}  // namespace

void PrefabForInstantiate::InstantiatePrefabs(Object& root) {
  std::vector<ManagerRow> rows;
  for (const std::string& table : Assets::List("managers", "csv"))
    for (ManagerRow& row : Assets::LoadTable<ManagerRow>(table)) rows.push_back(std::move(row));
  for (const ManagerRow& row : rows) {
    const Type* type = Type::Find(row.component);
    // Asked afresh for each row, so a second row with the same component finds the first one's and
    // is passed over.
    if (!type || !type->create || !type->Is(TypeOf<Component>()) || Exists(*type)) continue;
    Object& made =
        MakeManager(row.name.empty() ? row.component : row.name, row.place == ManagerPlace::Root ? &root : nullptr);
    Component& manager = GetOrAdd(made, *type);
    if (row.place == ManagerPlace::Kept) Scenes::Keep(made);
    // Called last, once the manager is attached and, if asked, kept.
    if (const Type::Operation* then = type->FindOperation(row.then)) then->call(manager, 0, "");
  }
}
