#pragma once
#include "engine/base/type.h"

// One item that somebody owns: an identity, and the path of the asset that says everything else about it.
struct GenericItemData {
  std::string id;
  std::string objPath;

  GenericItemData();
  explicit GenericItemData(std::string path);
  DESCRIBED(GenericItemData)
};
