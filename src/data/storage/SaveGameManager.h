#pragma once
#include "data/serialization/QevSerializator.h"
#include "data/storage/CitySender.h"
#include "data/storage/CloudSaves.h"
#include "data/storage/DataEncryptor.h"
#include "data/storage/SaveFileOptions.h"
#include "data/storage/Snapshots.h"
#include "engine/world/component.h"

// The only way to save; the game's rules and windows ask for it with SaveSoon. A save is made of text taken from the
// records at the end of a frame, never in the middle of a deed; another thread writes it, and then it is uploaded if an
// upload is due. What is asked for while a write runs is done after it; an upload holds up no write.
class SaveGameManager : public Component {
 public:
  static constexpr int SOFT_FORCE_ONLINE_THRESHOLD = 3;
  static constexpr int TIME_TO_RETRY_AFTER_WRITE_ERROR = 10;
  static constexpr int IS_SAVING_TIMEOUT = 100;

  static Ref<SaveGameManager> Instance;
  static void DestroySingleton() { Instance = nullptr; }
  // Plugged in by the online layer; without it nothing is uploaded.
  static CloudSaves* cloud;

  void Initialize(ConversionMode mode) { conversionMode_ = mode; }
  void Activate();
  void Deactivate();
  bool IsActive() const { return saving_ != Saving::Off; }
  // Whoever leads the player through steps that must not be saved half done switches saving off. What is asked for
  // meanwhile is saved once it is on again; if he plays on during these steps, the device has it at once.
  void ToggleSaving(bool on, bool playsOn = false);
  bool CanSave() const { return saving_ == Saving::On; }
  bool IsSaving() const { return isWriting_ || IsUploading() || WillSave(); }
  bool IsUploading() const { return uploads.IsSending(); }
  CitySender uploads;
  Snapshots snapshots;

  void SaveGame(bool forceUpload = false);
  // Waits for three quiet seconds and uploads.
  void SaveGameSoftWithUpload(const std::string& reason);
  void SaveGameAndUpload(bool forceUpload, const std::string& reason, const std::string& playerId = "");
  // Whether or not saving is allowed. Asks for no upload, but takes along one that somebody waits for.
  void ForceLocalSave();
  void WhenWritten(Reply<> then) { whenWritten_.push_back({write_ + 1, std::move(then)}); }
  void WhenUploaded(Reply<> then) { whenUploaded_.push_back({write_ + 1, std::move(then)}); }
  void SaveMaintenanceBackup(const std::string& backupPrefix);

  Event<bool> UploadCompleteHandler;  // after every try
  Event<bool> OnSavingFails;          // nothing gets onto the device any more; false: it does again
  bool IsSavingFailing() const { return isFailing_; }
  // Whoever keeps a part of the game outside the record writes it back here.
  static Event<GameData&> OnPrepareGameData;

  // Brings what managers keep into the current game.
  static void RefreshGameData();
  // The current game's JSON with that; also for whoever uploads it.
  static std::string PrepareGameData();
  static void RefreshCachedData();
  // Any other record in the form of a save; kept on the device under its class's name when asked.
  template <class T>
  static std::string SaveFile(const T& record, const SaveFileOptions& options) {
    return SaveFile(TypeOf<T>().name, QevSerializator<T>::Serialize(record), options);
  }
  static std::string SaveFile(const std::string& className, std::string_view json, const SaveFileOptions& options);

  // A stored save of the player, or of another whose city is visited. None when there is none; always answered.
  static void DownloadByUploadId(const std::string& uploadId, Reply<std::shared_ptr<GameData>> answer);
  DESCRIBED_CLASS(SaveGameManager)

 protected:
  void OnCreate() override;
  void OnPause(bool paused) override;
  void OnQuit() override;

 private:
  enum class Saving {
    On,
    OnDevice,  // the server gets it once saving is on again
    PutOff,    // until then
    Off,       // nothing is taken any more
  };
  enum class Asked { No, Yes, EvenIfOff };
  struct Text {
    std::shared_ptr<const std::string> game, device;
  };
  struct Awaited {
    int write;  // the first that holds it
    Reply<> then;
  };

  bool WillSave() const;
  void PerformSave();
  static Text TakeTextOfRecords();
  void WriteOnDevice(const Text& text, std::function<void(bool)> done);
  void OnWritten(bool works);
  void OnUploaded(int write, bool success);
  static void Answer(std::vector<Awaited>& all, int write);
  void OnEveryFrame();

  ConversionMode conversionMode_ = ConversionMode::CompressedAndEncrypted;
  Saving saving_ = Saving::On;
  Asked asked_ = Asked::No;  // for the end of the first frame without a write
  int write_ = 0;            // the last one
  float writeAge_ = 0;       // seconds since it began
  bool isWriting_ = false;
  bool isFailing_ = false;
  std::vector<Awaited> whenWritten_, whenUploaded_;
};
