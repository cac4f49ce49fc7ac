/*
 * Fetches the account's gear with an empty request and stores it in GearListInfo; listeners get an
 * empty message and read the list from there.
 */
namespace Zorv.Network;

public sealed class CharacterGearListResponseMessage : NetworkResponseMessage;

/// <summary>All gear of the account.</summary>
public sealed class CharacterGearListNetworkTask : SessionTask<CharacterGearListRequest, CharacterGearListResponse>
{
    protected override CharacterGearListRequest BuildRequest() => new();

    protected override void Apply(CharacterGearListResponse answer) => Account.GearListInfo.Sync(answer.GearDBs, true);

    protected override BaseMessage Done(CharacterGearListResponse answer) => new CharacterGearListResponseMessage();
}
