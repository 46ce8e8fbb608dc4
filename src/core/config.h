/*
 * Derives the asset paths from a local and a remote root, so changing one root moves the paths
 * built on it.
 */
#pragma once
#include <string>

namespace Tavi {

// Where assets live in the catalog.
struct Config {
  struct Catalog {
    inline static const std::string LocalPath = "Assets/Local";
    inline static const std::string RemotePath = "Assets/Remote";
    inline static const std::string LabelAll = "all";
    // Tokens in the catalog's remote locations, replaced at run time.
    inline static const std::string DownloadUrlPlaceholder = "DownloadUrlPlaceholder";
    inline static const std::string VersoinRuntimePlaceholder = "VersoinRuntimePlaceholder";
  };

  // Inline statics in a header are initialised in the order of their definitions, so Catalog must
  // stay above these paths. This one becomes "Assets/Local/DesignData".
  inline static const std::string DesignDataLocalPath = Catalog::LocalPath + "/DesignData";
  inline static const std::string DesignDataRemotePath = Catalog::RemotePath + "/DesignData";
  inline static const std::string DesignDataLocalFiles[] = {"system_string.csv"};
  inline static const std::string FontPath = Catalog::LocalPath + "/Font";
  // Builds on FontPath, which must therefore come first, and gives "Assets/Local/Font/Font.asset".
  inline static const std::string FontDefaultPath = FontPath + "/Font.asset";
  inline static const std::string SpriteAtalsLocalPath = Catalog::LocalPath + "/SpriteAtlas";
  inline static const std::string SpriteAtalsRemotePath = Catalog::RemotePath + "/SpriteAtlas";
};

}  // namespace Tavi
