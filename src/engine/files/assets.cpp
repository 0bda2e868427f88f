/*
 * Finds, reads and keeps the definitions and texts below the asset folders. The functions in
 * Assets pass to one AssetStore, which owns each loaded object and hands out plain pointers. Load
 * looks in its map first; otherwise Make reads the JSON twice, once for the head that tells the
 * class and the entry it is like, then in full over the new object. Failures are kept as null
 * entries, so they are not tried again until Forget, which also drops the file list and the
 * complaints already logged.
 */
#include "engine/files/assets.h"

#include <filesystem>
#include <set>

#include "engine/base/log.h"
#include "engine/files/files.h"
#include "engine/files/json.h"
#include "engine/files/more_assets.h"

namespace fs = std::filesystem;

// Path and name are left out on purpose of the description: Make sets them from the place of the
// file, and "like" does not copy them.
DESCRIBE(DataAsset) {}

namespace {
// What must be known of an entry before it can be made.
struct EntryHead {
  std::string tag;
  AnyJson type;  // may be a field of the class
  std::string like;
  DESCRIBED(EntryHead)

  std::string Kind() const {
    std::string plain;
    // A "type" that is no JSON string is taken for a field of the class, not its name. The kind
    // then stays empty unless "$type" gives it, and MakeKind falls back to the class of the "like"
    // entry.
    if (tag.empty() && type.text.starts_with('"')) type.To(plain);
    return tag.empty() ? plain : tag;
  }
};
DESCRIBE(EntryHead) {
  type.FieldAs("$type", &EntryHead::tag);
  FIELDS(type, like);
}

std::string FindRoot() {
  std::error_code ignored;
  std::vector<fs::path> places;  // above the program, and where it is started
  // For /opt/game/bin/app this tries /opt/game/bin, /opt/game and /opt. It must stop before "/",
  // which is its own parent. If the link cannot be read, the path is empty and the loop is
  // skipped.
  for (fs::path p = fs::read_symlink("/proc/self/exe", ignored).parent_path(); p.has_relative_path();
       p = p.parent_path())
    places.push_back(p);
  places.push_back(fs::current_path(ignored));
  for (const fs::path& place : places)  // other programs have a folder of that name, too
    if (fs::is_directory(place / "assets" / "scenes", ignored) && fs::is_directory(place / "assets" / "texts", ignored))
      return place / "assets";
  // The working directory was added last, so there is an entry here even when nothing was found.
  return places.back() / "assets";
}

// The fields that both classes have from a common one.
void CopyShared(DataAsset& to, const DataAsset& from) {
  const Type &source = from.GetType(), &target = to.GetType();
  // Climbs from the source's class to the nearest one the target also derives from. It ends at
  // DataAsset at the latest, as both are definitions.
  const Type* common = &source;
  while (!target.Is(*common)) common = common->base;
  // One index serves all three field lists, so this relies on inherited fields standing first and
  // in the same order in every derived class.
  for (size_t i = 0; i < common->fields.size(); ++i)
    CopyFields(source.fields[i].type(), target.fields[i].In(to.Start()), source.fields[i].In(from.Start()));
}
}  // namespace

// Has no lock, so calls must not overlap from several threads.
class AssetStore {
 public:
  static AssetStore& Get() {
    static AssetStore store;
    return store;
  }

  void SetRoot(std::string folder) {
    root_ = fs::absolute(folder).lexically_normal();
    Forget();
  }
  const std::string& Root() {
    if (root_.empty()) root_ = FindRoot();
    return root_;
  }
  void AddBeside(std::string folder) {
    // A folder already known returns early and so does not throw away what is loaded.
    if (std::find(beside_.begin(), beside_.end(), folder) != beside_.end()) return;
    beside_.push_back(std::move(folder));
    Forget();
  }
  std::vector<fs::path> Folders() {
    std::vector<fs::path> folders{Root()};
    // These folders are siblings of the root: with /game/assets, "extra" means /game/extra. The
    // root stays first, which decides who wins in ReadText.
    for (const std::string& folder : beside_) folders.push_back(folders[0].parent_path() / folder);
    return folders;
  }
  int Generation() const { return generation_; }

  void Forget() {
    ++generation_;
    for (auto& [path, asset] : loaded_) {
      if (!asset) continue;
      // Life ends for those who watch the object, but its memory moves to old_, which is not
      // emptied while the store lives. Plain pointers handed out earlier therefore stay readable.
      asset->EndLife();
      old_.push_back(std::move(asset));
    }
    loaded_.clear();
    complaints_.clear();
    files_.reset();
  }

  DataAsset* Load(std::string_view path, const Type& type) {
    auto known = loaded_.find(path);
    if (known == loaded_.end()) {
      auto made = Make(std::string(path));
      known = loaded_.emplace(path, std::move(made)).first;
      // Runs after the object is in the map, so an OnLoaded that asks for the same path gets this
      // object instead of making another.
      if (known->second) known->second->OnLoaded();
    }
    DataAsset* asset = known->second.get();
    // A wrong type fails only this request; the object stays loaded for those who ask for its real
    // class.
    if (!asset || asset->GetType().Is(type)) return asset;
    Complain(path, "is a " + asset->GetType().name + ", not a " + type.name);
    return nullptr;
  }

  // Every file there is, with its ending.
  const std::set<std::string, std::less<>>& AllFiles() {
    if (files_) return *files_;
    files_.emplace();
    for (const fs::path& folder : Folders()) {
      // A folder that does not exist sets the error and adds nothing. Paths are relative to their
      // own folder, so a file found in two folders is listed once.
      std::error_code failed;
      for (fs::recursive_directory_iterator it(folder, failed), end; !failed && it != end; it.increment(failed))
        if (it->is_regular_file(failed)) files_->insert(it->path().lexically_relative(folder).generic_string());
    }
    return *files_;
  }

 private:
  void Complain(std::string_view path, const std::string& fault) {
    std::string line = std::string(path) + ": " + fault;
    // The line goes in as an argument, so braces in a path or fault are not read as places to
    // fill.
    if (complaints_.insert(line).second) Log::Error("{0}", line);
  }

  std::unique_ptr<DataAsset> Make(std::string path) {
    auto text = Assets::ReadText(path + ".json");
    if (!text) return Complain(path, "there is no such definition"), nullptr;
    EntryHead head;
    std::string error;
    if (!FromJson(*text, head, &error)) return Complain(path, error), nullptr;
    auto made = MakeKind(path, head);
    if (!made) return nullptr;
    made->path = path;
    // "Skills/Stab" gives "Stab". Without a slash, npos + 1 is 0 and the whole path is the name.
    made->name = path.substr(path.rfind('/') + 1);
    // Written over what MakeKind copied from the "like" entry, so fields that are not given keep
    // the copied values.
    if (FromJson(*text, made->GetType(), made->Start(), &error, JsonSource::People)) return made;
    Complain(path, error);
    return nullptr;
  }

  std::unique_ptr<DataAsset> MakeKind(const std::string& path, const EntryHead& head) {
    DataAsset* like = nullptr;
    if (!head.like.empty()) {
      // Stops circles. If A is like B and B is like A, making_ holds A while B is made, so B fails
      // here and then A fails because B cannot be read.
      if (std::find(making_.begin(), making_.end(), head.like) != making_.end() || head.like == path)
        return Complain(path, "is like itself"), nullptr;
      making_.push_back(path);
      like = Load(head.like, TypeOf<DataAsset>());
      making_.pop_back();
      if (!like) return Complain(path, "is like " + head.like + ", which cannot be read"), nullptr;
    }
    std::string kind = head.Kind();
    const Type* type = kind.empty() && like ? &like->GetType() : Type::Find(kind);
    if (!type || !type->create || !type->Is(TypeOf<DataAsset>()))
      return Complain(path, kind.empty() ? "names no type" : kind + " is no kind of definition"), nullptr;
    // The cast is valid only because the test above made sure that the class derives from
    // DataAsset.
    std::unique_ptr<DataAsset> made(static_cast<DataAsset*>(type->create().release()));
    if (like) CopyShared(*made, *like);
    return made;
  }

  std::string root_;
  std::vector<std::string> beside_;
  int generation_ = 0;
  std::map<std::string, std::unique_ptr<DataAsset>, std::less<>> loaded_;  // none for what cannot be read
  std::vector<std::unique_ptr<DataAsset>> old_;
  std::vector<std::string> making_;
  std::set<std::string> complaints_;
  std::optional<std::set<std::string, std::less<>>> files_;
};

void Assets::SetRoot(std::string folder) { AssetStore::Get().SetRoot(std::move(folder)); }
void Assets::AddBeside(std::string folder) { AssetStore::Get().AddBeside(std::move(folder)); }
const std::string& Assets::Root() { return AssetStore::Get().Root(); }
void Assets::Forget() { AssetStore::Get().Forget(); }
int Assets::Generation() { return AssetStore::Get().Generation(); }

DataAsset* Assets::LoadData(std::string_view path, const Type& type) { return AssetStore::Get().Load(path, type); }

std::vector<DataAsset*> Assets::LoadAllData(std::string_view folder, const Type& type) {
  std::vector<DataAsset*> all;
  for (const std::string& path : List(folder, "json")) {
    // Asked for as plain DataAsset, since asking for the wanted type would log a complaint about
    // each entry of another class in the folder.
    DataAsset* asset = LoadData(path, TypeOf<DataAsset>());
    if (asset && asset->GetType().Is(type)) all.push_back(asset);
  }
  return all;
}

bool Assets::Exists(std::string_view path) {
  // With the dot, "Items/Sword" finds "Items/Sword.json" but not "Items/Sword Wood.json". The set
  // is sorted, so the first path not below start is the only one to test.
  std::string start = std::string(path) + ".";
  auto& files = AssetStore::Get().AllFiles();
  auto next = files.lower_bound(start);
  return next != files.end() && next->starts_with(start);
}

// Slashes around the path let one search find a ".." part at the start, in the middle or at the
// end, while a name such as "a..b" passes.
std::optional<std::string> Assets::ReadText(std::string_view path) {
  // Paths also come from saves and downloads: they stay below the root.
  if (path.starts_with('/') || ("/" + std::string(path) + "/").find("/../") != std::string::npos) return std::nullopt;
  // The first folder that has the file wins, so folders beside the root can add files but not
  // replace those of the root.
  for (const fs::path& folder : AssetStore::Get().Folders())
    if (auto text = Files::Read(folder / path)) return text;
  return std::nullopt;
}

std::vector<std::string> Assets::List(std::string_view folder, std::string_view ending) {
  while (folder.ends_with('/')) folder.remove_suffix(1);
  std::string start = folder.empty() ? "" : std::string(folder) + "/";
  std::string end = ending.starts_with('.') ? std::string(ending) : "." + std::string(ending);
  std::vector<std::string> paths;
  auto& files = AssetStore::Get().AllFiles();
  // Paths with the same start lie together in the sorted set, so the walk ends at the first that
  // differs. An empty folder name gives all files.
  for (auto it = files.lower_bound(start); it != files.end() && it->starts_with(start); ++it)
    if (it->ends_with(end)) paths.push_back(it->substr(0, it->size() - end.size()));
  // Cutting the endings can change the order: "A B.json" sorts before "A.json", but "A" before "A
  // B".
  std::sort(paths.begin(), paths.end());
  return paths;
}
