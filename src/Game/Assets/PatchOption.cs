/*
 * Five independent switches, copied by value, so changing one copy leaves others alone.
 */
namespace Zorv.Assets;

public record struct PatchOption(bool UseAsset, bool UseMedia, bool UseTable, bool ClearCache, bool ClearAll);
