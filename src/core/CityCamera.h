#pragma once
#include "engine/standard.h"

// What windows ask of the camera over the city and the world map. The one that is there registers itself.
class CityCamera {
 public:
  static inline CityCamera* current = nullptr;
  virtual void ToggleCamera(bool on) = 0;  // drag and zoom
  virtual bool CanMove() const = 0;
  virtual void SetMove(bool on) = 0;
  virtual bool CanZoom() const = 0;
  virtual void SetZoom(bool on) = 0;
  virtual bool HasJustDragged() const = 0;  // the press that ends a drag is none

 protected:
  CityCamera() = default;
  virtual ~CityCamera() {
    if (current == this) current = nullptr;
  }
};
