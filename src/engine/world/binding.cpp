/*
 * Binds the link fields of a component to objects found by the fields' names. BindByName collects
 * a line for each failure and goes on; LinkTo sets one field, to the object or to its first living
 * component of the right type.
 */
#include "engine/world/binding.h"

bool LinkTo(Object& target, const Type& link, void* field) {
  if (link.linksObject) {
    link.link(field, nullptr, &target);
    return true;
  }
  for (auto& c : target.Components())
    if (c->IsAlive() && c->GetType().Is(link.item())) {
      link.link(field, c.get(), nullptr);
      return true;
    }
  return false;
}

std::vector<std::string> BindByName(Component& owner) {
  std::vector<std::string> faults;
  const Type& type = owner.GetType();
  for (const Field& field : type.fields) {
    const Type& link = field.type();
    void* place = field.In(owner.Start());
    // A link that is already set keeps its target.
    if (link.kind != Kind::Link || link.target(place)) continue;
    Object* found = owner.object->Find(field.name);
    if (!found)
      faults.push_back(type.name + "." + field.name + ": nothing has this name");
    else if (!LinkTo(*found, link, place))
      faults.push_back(type.name + "." + field.name + ": not a " + link.item().name);
  }
  return faults;
}
