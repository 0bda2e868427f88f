#pragma once
#include "data/clans/ClanInfoData.h"
#include "data/clans/ClanMessageTypes.h"
#include "engine/files/database.h"

struct BackendCall;

// The server's clans and their people. Whatever changes a clan, wars included, does it through this; see the tables in
// ClanBook.cpp. Who asks for a change has been checked before.
class ClanBook {
 public:
  ClanBook(Database& data, DateTime now) : data_(data), now_(now) {}
  explicit ClanBook(BackendCall& call);

  std::string ClanOf(const std::string& player) const;  // none: empty
  ClanRole RoleOf(const std::string& player) const;
  std::string NameOf(const std::string& player) const;
  bool Exists(const std::string& clan) const;
  int CountMembers(const std::string& clan) const;
  int WeightOf(const std::string& clan) const;     // the mean of its members' places on the rivals' ladder
  bool IsPerson(const std::string& player) const;  // and nobody whom the server plays
  bool IsPlayed(const std::string& clan) const;    // a person belongs to it
  std::vector<ClanMember> MembersOf(const std::string& clan) const;
  std::vector<ClanMember> ApplicantsOf(const std::string& clan) const;
  // With its members where they are asked for, as that player sees it.
  std::optional<ClanInfoData> Read(const std::string& clan, const std::string& reader, bool withMembers = true) const;

  void Add(const std::string& clan, const std::string& player, ClanRole role = ClanRole::None);
  // The master hands his role on, and without anybody the clan ends.
  void Remove(const std::string& player);
  void SetRole(const std::string& player, ClanRole role);
  void UpdateClanParameters(const std::string& clan);  // the totals of its members

  // A line of the chat about something that happened; the keyword is one of ClanMessage's.
  void Tell(const std::string& clan, ClanMessageSubType what, const std::string& keyword,
            const std::vector<std::string>& values);
  static std::string WithoutMarks(const std::string& text);  // fit to stand among such values

 private:
  int RankOf(const std::string& clan) const;  // by fame, from 0
  std::vector<ClanMember> ReadPeople(const std::string& source, const std::string& clan,
                                     const std::string& order) const;
  void Dissolve(const std::string& clan);
  Database& data_;
  DateTime now_;
};

// Players' words as they may be kept: one line of sound letters, without blanks at its ends.
std::string CleanLine(const std::string& text, int mostLetters);
