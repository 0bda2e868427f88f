/*
 * Builds trees of objects from XML files and keeps them as templates by path. TemplateReader fills
 * an object in layers: first from the tag's file, then from the one named by like, then from its
 * own attributes and children, so what comes later overrides. Links between components are only
 * noted on the way and connected when the whole tree stands. Assets::Template reads a path once
 * per generation and hands out a pointer that its cache owns.
 */
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/xml.h"
#include "engine/world/binding.h"

namespace {
constexpr int DEEPEST = 64;  // elements inside each other; a tag that holds itself ends there

// Null for types that cannot be created and for those that are no component; the unchecked cast in
// Add relies on this test.
const Type* FindComponent(std::string_view word) {
  const Type* type = Type::Find(word);
  return type && type->create && type->Is(Component::StaticType()) ? type : nullptr;
}
Component& Add(Object& object, const Type& type) {
  return object.AddComponent(std::unique_ptr<Component>(static_cast<Component*>(type.create().release())));
}

// Builds a tree of objects from its file; see Assets::Template. A fault costs what it concerns, not the rest.
class TemplateReader {
 public:
  std::unique_ptr<Object> Read(const std::string& path) {
    const XmlFile* file = Open(path);
    if (!file) return nullptr;
    auto made = std::make_unique<Object>(path.substr(path.rfind('/') + 1));
    Fill(*made, file->Root(), 0);
    // Connected in the order they were noted, so where a tag and the element using it both link
    // one field, the element's own link is applied last.
    for (const Waiting& link : waiting_) Connect(link);
    return made;
  }

 private:
  struct Attribute {
    std::string name, value;
  };
  struct Waiting {  // until the whole tree stands
    Component* component;
    const Field* field;
    std::string target, where;
  };

  const XmlFile* Open(const std::string& path) {
    // A file that fails leaves an empty entry, so its fault is logged once per reader and later
    // calls get null. The files stay loaded as long as the reader, since Fill holds elements of
    // several at a time.
    auto [known, isNew] = files_.try_emplace(path);
    if (isNew) try {
        known->second = std::make_unique<XmlFile>(XmlFile::Load(path + ".xml"));
      } catch (const FileFault& fault) {
        Log::Error("{0}", fault.what());
      }
    return known->second.get();
  }

  // Makes the object what the element says: its components, its fields and all below it.
  void Fill(Object& object, const XmlElement& e, int depth) {
    std::string word(e.Name()), like = e.Text("like");
    if (const Type* type = FindComponent(word)) {
      Add(object, *type);
    } else if (word != "Object") {
      bool isTag = depth < DEEPEST && Assets::Exists("tags/" + word);
      if (!isTag) return Log::Error("{0} is neither a component nor a tag", e.Where());
      if (const XmlFile* tag = Open("tags/" + word)) Fill(object, tag->Root(), depth + 1);
    }
    if (!like.empty()) {
      if (const XmlFile* other = depth < DEEPEST ? Open(like) : nullptr)
        Fill(object, other->Root(), depth + 1);
      else
        Log::Error("{0} cannot be like {1}", e.Where(), like);
      // If the element itself made a component and the other file's root makes one of the same
      // type, the object has two. Both stay; this only reports it.
      auto isNamed = [&](auto& c) { return c->GetType().name == word; };
      if (std::ranges::count_if(object.Components(), isNamed) > 1)
        Log::Error("{0}: {1} has its own {2}: write Object", e.Where(), like, word);
    }
    Component* owner = nullptr;
    if (std::string name = e.Text("class"); !name.empty()) {
      if (const Type* type = FindComponent(name))
        owner = &Add(object, *type);
      else
        Log::Error("{0}: {1} is no component", e.Where(), name);
    }
    for (const std::string& name : e.Attributes()) Set(object, {name, e.Text(name.c_str())}, e);
    // Counted before the children: a child element sets one of these components if its type
    // matches, while two equal children whose type is not among them make two new components.
    size_t brought = object.Components().size();
    for (const XmlElement& child : e.Children()) AddElement(object, child, depth + 1, brought);
    // Comes last, when the children exist; the links noted for the tree are not connected yet.
    if (owner)
      for (const std::string& fault : BindByName(*owner)) Log::Error("{0}: {1}", e.Where(), fault);
  }

  // A component that a tag has brought is not made again, but set.
  void AddElement(Object& object, const XmlElement& e, int depth, size_t brought) {
    if (depth > DEEPEST) return Log::Error("{0}: too deep", e.Where());
    // Fields go first: an element named like a non-link field of a component here is not taken for
    // a component or a child object.
    if (SetRecord(object, e)) return;
    const Type* type = FindComponent(e.Name());
    if (!type || type->makesObject) return Fill(object.MakeChild(std::string(e.Name())), e, depth);
    auto& parts = object.Components();
    auto known = std::find_if(parts.begin(), parts.begin() + std::ptrdiff_t(brought),
                              [&](auto& part) { return &part->GetType() == type; });
    Component& part = known != parts.begin() + std::ptrdiff_t(brought) ? **known : Add(object, *type);
    for (const std::string& name : e.Attributes())
      if (Attribute a{name, e.Text(name.c_str())}; !SetField(part, a, e)) Refuse(a, e);
    for (const XmlElement& child : e.Children())
      if (!SetRecord(object, child)) Log::Error("{0}: {1} has no such field", child.Where(), e.Name());
  }

  // An element named like a field that holds more than one number or word: <hit damage="3"><from .../></hit>.
  static bool SetRecord(Object& object, const XmlElement& e) {
    // The first component with such a field takes the element, and true means taken, even if its
    // value was refused. Links are left out because they are looked up by name later.
    for (auto& c : object.Components())
      if (const Field* field = c->GetType().FindField(e.Name()); field && field->type().kind != Kind::Link) {
        ReadValue(field->type(), field->In(c->Start()), e);
        return true;
      }
    return false;
  }
  static void ReadValue(const Type& type, void* value, const XmlElement& e) {
    if (type.kind == Kind::List && type.append) {
      // A written list replaces what a tag has put there. Each item is read to its end before the
      // next is appended, so no pointer to an item is used after the list has grown.
      type.clear(value);
      for (const XmlElement& child : e.Children()) ReadValue(type.item(), type.append(value), child);
    } else if (type.kind == Kind::Optional) {
      ReadValue(type.item(), type.append(value), e);
    } else if (type.kind == Kind::Pointer && type.make) {
      ReadFields(type.item(), type.make(value), e);
    } else if (type.kind == Kind::Pointer) {
      // The class attribute picks a type that must derive from the field's; without it the field's
      // own type is made, if it can be created.
      const Type* made = e.Has("class") ? Type::Find(e.Text("class")) : &type.item();
      if (!made || !made->create || !made->Is(type.item()))
        return Log::Error("{0} is no {1}", e.Where(), type.item().name);
      Described* object = made->create().release();
      // From here the field owns the object, and what is read next goes into the owned one.
      type.own(value, object);
      ReadFields(*made, object->Start(), e);
    } else if (type.kind == Kind::Record) {
      ReadFields(type, value, e);
    } else if (!ValueFromText(type, value, e.Text("value"))) {
      Log::Error("{0}: value=\"{1}\" is no {2}", e.Where(), e.Text("value"), type.name);
    }
  }
  static void ReadFields(const Type& type, void* record, const XmlElement& e) {
    for (const std::string& name : e.Attributes()) {
      const Field* field = type.FindField(name);
      std::string text = e.Text(name.c_str());
      if (name != "class" && (!field || !ValueFromText(field->type(), field->In(record), text)))
        Refuse({name, text}, e);
    }
    for (const XmlElement& child : e.Children()) {
      if (const Field* field = type.FindField(child.Name()))
        ReadValue(field->type(), field->In(record), child);
      else
        Log::Error("{0}: {1} has no such field", child.Where(), type.name);
    }
  }

  void Set(Object& object, const Attribute& a, const XmlElement& e) {
    bool fits = true;
    if (a.name == "name") {
      object.name = a.value;
    } else if (a.name == "tag") {
      object.tag = a.value;
    } else if (a.name == "layer") {
      fits = ValueFromText(object.layer, a.value);
    } else if (a.name == "active") {
      bool on = true;
      fits = ValueFromText(on, a.value);
      object.SetActive(on);
    } else if (a.name != "class" && a.name != "like") {
      // Component fields come before the pose: if a component has a field named position, the
      // attribute sets that and the object does not move.
      for (auto& c : object.Components())
        if (SetField(*c, a, e)) return;
      fits = SetPose(object, a);
    }
    if (!fits) Refuse(a, e);
  }
  static bool SetPose(Object& object, const Attribute& a) {
    vec3 v;
    if (!ValueFromText(v, a.value)) return false;
    if (a.name == "position") return object.SetLocalPosition(v), true;
    if (a.name == "rotation") return object.SetLocalEuler(v), true;
    if (a.name == "scale") return object.SetLocalScale(v), true;
    return false;
  }
  static void Refuse(const Attribute& a, const XmlElement& e) {
    Log::Error("{0} has no {1}=\"{2}\"", e.Where(), a.name, a.value);
  }

  // Whether the component has such a field.
  bool SetField(Component& c, const Attribute& a, const XmlElement& e) {
    const Field* field = c.GetType().FindField(a.name);
    if (!field) return false;
    // The target may not be made yet, so a link waits for Connect.
    if (field->type().kind == Kind::Link)
      waiting_.push_back({&c, field, a.value, e.Where()});
    else if (!ValueFromText(field->type(), field->In(c.Start()), a.value))
      Log::Error("{0}: {1}=\"{2}\" is no {3}", e.Where(), a.name, a.value, field->type().name);
    // True also after a bad value, which is logged above, so callers neither try another component
    // nor refuse it a second time.
    return true;
  }

  // To the nearest object of that name or path, outwards from the one that asks.
  static void Connect(const Waiting& link) {
    // Asked from Arm inside Body, the target is looked for in Arm and below it, then in Body and
    // below it, and so on up to the root.
    Object* found = nullptr;
    for (Object* o = link.component->object; o && !found; o = o->Parent())
      found = o->name == link.target ? o : o->Find(link.target);
    if (!found || !LinkTo(*found, link.field->type(), link.field->In(link.component->Start())))
      Log::Error("{0}: {1}=\"{2}\" leads nowhere", link.where, link.field->name, link.target);
  }

  std::map<std::string, std::unique_ptr<XmlFile>> files_;
  std::vector<Waiting> waiting_;
};

struct Templates {
  int generation = 0;
  std::map<std::string, std::unique_ptr<Object>, std::less<>> made;  // none for what cannot be read
  std::vector<std::unique_ptr<Object>> old;                          // others may still hold them
};
}  // namespace

Object* Assets::Template(std::string_view path) {
  static Templates all;
  // A new generation empties the cache but moves its trees to old, so pointers handed out before
  // stay valid.
  if (all.generation != Generation()) {
    for (auto& [name, tree] : all.made)
      if (tree) all.old.push_back(std::move(tree));
    all.made.clear();
    all.generation = Generation();
  }
  auto known = all.made.find(path);
  // A null result is stored too, so an unreadable file is not tried again until the generation
  // changes.
  if (known == all.made.end()) known = all.made.emplace(path, TemplateReader().Read(std::string(path))).first;
  return known->second.get();
}
