/*
 * Checks a carnival's chests, prices, wheel and city model, and links the loaded wheel to the
 * record. Configure serves carnivals that come with an event, isValid the one kept in this asset.
 * Both go through ConfigureAssets and ConfigureChest, which log each fault in full and add a short
 * text for the caller.
 */
#include "rules/events/carnival/CarnivalConfigurator.h"

#include "engine/base/log.h"
#include "engine/world/object.h"
#include "rules/rewards/ChestRewardGenerator.h"

DESCRIBE(CarnivalConfigurator) {
  type.Base<DataAsset>();
  FIELDS(carnival);
}

namespace {
using Cost = QevResourcesCollection::List;

// The log's line ends in a full stop where the short text has none.
bool Check(bool holds, const std::string& fault, std::string& error, const char* end = "") {
  if (holds) return true;
  Log::Error("[ERROR][CARNIVAL_VALIDATOR] {0}{1}", fault, end);
  error += " " + fault + " ";
  return false;
}

// An empty list is refused as well, because all_of alone would accept it. Each part must ask for
// at least 1.
bool IsPrice(const Cost& cost) {
  return !cost.empty() && std::all_of(cost.begin(), cost.end(), [](auto& part) { return part.quantity >= 1; });
}

// The path is tested before the template is fetched, so an empty or unknown path gives null, which
// the checks count as a fault.
Object* TemplateAt(const std::string& path) {
  return !path.empty() && Assets::Exists(path) ? Assets::Template(path) : nullptr;
}

bool CheckAsset(bool loads, const std::string& path, const SerializableCarnival& carnival, const char* fault,
                std::string& error) {
  if (loads) return true;
  Log::Error("[ERROR] Error loading carnival assets. Path: {0} Carnival {1}", path, carnival.id);
  error += fault;
  return false;
}
}  // namespace

Object* CarnivalConfigurator::GetCityPrefab(const SerializableCarnival& carnival) {
  return TemplateAt(carnival.m_themeCityPrefabPath);
}

// Changes the record: SpinConfiguratorSO is set to the wheel, or to null when that is missing or
// fails its own check. SpinController then refuses to start, while the chests don't depend on it.
bool CarnivalConfigurator::ConfigureAssets(SerializableCarnival& carnival, std::string& error) {
  const std::string& path = carnival.m_spinConfiguratorPath;
  auto* wheel = Assets::Exists(path) ? Assets::Load<SpinConfigurator>(path) : nullptr;
  carnival.SpinConfiguratorSO = wheel && wheel->IsValid() ? wheel : nullptr;
  // Both results are taken before they are joined, so a missing wheel doesn't hide a missing city
  // model.
  bool spins = CheckAsset(carnival.SpinConfiguratorSO, path, carnival, "The Spin Configurator can't load", error);
  bool stands = CheckAsset(GetCityPrefab(carnival), carnival.m_themeCityPrefabPath, carnival,
                           "The City Prefab can't load", error);
  if (spins && stands) return true;
  Log::Error("[ERROR][CARNIVAL_VALIDATOR] All event assents couldn't be configured. See the console too see errors.");
  return false;
}

// Joined with &= and not &&, which would stop at the first fault and leave the others untold.
bool CarnivalConfigurator::ConfigureChest(const SerializableCarnival& c, std::string& error) {
  bool all = Check(TemplateAt(c.m_smallChestPrefabPath), "The small chest prefab can't load", error, ".");
  all &= Check(TemplateAt(c.m_specialChestPrefabPath), "The special chest prefab can't load", error, ".");
  all &= Check(ChestRewardGenerator::AreValid(c.m_smallChestContent), "The small chest content is wrong", error);
  all &= Check(ChestRewardGenerator::AreValid(c.m_specialChestContent), "The special chest content is wrong", error);
  all &= Check(IsPrice(c.m_smallChestOpenCost), "The small chest Cost to Open are wrong", error);
  all &= Check(IsPrice(c.m_specialChestOpenCost), "The special chest Cost to Open are wrong", error);
  all &= Check(IsPrice(c.m_smallChestResourcesToBuy), "The small chest Resources to buy are wrong", error);
  all &= Check(IsPrice(c.m_specialChestResourcesToBuy), "The special chest Resources to buy are wrong", error);
  // The game costs a single resource, so only its quantity is tested, not a list as for the
  // chests.
  all &= Check(c.m_carnivalSpinCost.quantity > 0, "The Spin Costs are wrong", error);
  return all;
}

// The chests are checked into a variable first. Were both calls joined directly, a failure of one
// would skip the other, and the wheel might not be linked.
bool CarnivalConfigurator::Configure(SerializableCarnival& carnival, std::string& error) {
  error.clear();
  bool chests = ConfigureChest(carnival, error);
  return ConfigureAssets(carnival, error) && chests;
}

// A null carnival is passed over. Faults end here in the log, and nothing is returned, so the
// caller can't depend on success.
void CarnivalConfigurator::ConfigureRoulette(const std::string&, SerializableCarnival* carnival) {
  std::string error;
  if (carnival && !Configure(*carnival, error))
    Log::Error("[ERROR] Error in configure the carnival, see the console for details : {0}", error);
}

// Also links the wheel in the asset's own copy of the carnival, so the call is not a mere
// question.
bool CarnivalConfigurator::isValid(std::string& error) {
  error.clear();
  return ConfigureAssets(carnival, error) && ConfigureChest(carnival, error);
}
