/*
 * Sends a set of favourite marks in one call and syncs the students that the answer returns.
 */
namespace Zorv.Network;

public sealed class CharacterSetFavoritesResponseMessage : NetworkResponseMessage;

/// <summary>Marks students as favourites, or no longer.</summary>
public sealed class CharacterSetFavoritesNetworkTask : SessionTask<CharacterSetFavoritesRequest, CharacterSetFavoritesResponse>
{
    /// <summary>By server id.</summary>
    public Dictionary<long, bool> ActivateByServerIds { get; } = [];

    /// <summary>
    /// The dictionary has no setter, so callers fill it in place, true to mark and false to unmark.
    /// </summary>
    protected override CharacterSetFavoritesRequest BuildRequest() => new() { ActivateByServerIds = ActivateByServerIds };

    protected override void Apply(CharacterSetFavoritesResponse answer) => Account.CharacterInventory.Sync(answer.CharacterDBs, false);

    protected override BaseMessage Done(CharacterSetFavoritesResponse answer) => new CharacterSetFavoritesResponseMessage();
}
