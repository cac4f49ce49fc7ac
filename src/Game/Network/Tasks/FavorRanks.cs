namespace Zorv.Network;

/// <summary>What students think of the player.</summary>
internal static class FavorRanks
{
    /// <summary>
    /// The server ids of the characters whose rank the answer changes, before it is applied; none when there are none. One that the account
    /// doesn't know yet is new.
    /// </summary>
    public static List<long>? Changed(List<CharacterDB>? answered)
    {
        var changed = answered?.Where(static character =>
            ZorvAccount.Instance.CharacterInventory.Find(character.ServerId)?.FavorRank != character.FavorRank)
            .Select(static character => character.ServerId).ToList();
        return changed is { Count: > 0 } ? changed : null;
    }
}
