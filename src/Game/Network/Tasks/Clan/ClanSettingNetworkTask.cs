/*
 * Changes the club's name, notice and join option, and returns the club from the answer in a
 * message. The account's club state is not touched here, so the receiver has to take the new
 * values from the message.
 */
namespace Zorv.Network;

public sealed class ClanSettingResponseMessage(ClanDB? clanDB) : NetworkResponseMessage
{
    public ClanDB? ClanDB { get; } = clanDB;
}

public sealed class ClanSettingNetworkTask : SessionTask<ClanSettingRequest, ClanSettingResponse>
{
    public string? ClanSettingChangedClanName { get; set; }

    public string? ClanSettingChangedNotice { get; set; }

    public ClanJoinOption ClanSettingClanJoinOption { get; set; }

    /// <summary>
    /// The three values go out together, including those that the caller left at null or at their
    /// default.
    /// </summary>
    protected override ClanSettingRequest BuildRequest() =>
        new()
        {
            ChangedClanName = ClanSettingChangedClanName,
            ChangedNotice = ClanSettingChangedNotice,
            ClanJoinOption = ClanSettingClanJoinOption
        };

    protected override BaseMessage Done(ClanSettingResponse answer) => new ClanSettingResponseMessage(answer.ClanDB);
}
