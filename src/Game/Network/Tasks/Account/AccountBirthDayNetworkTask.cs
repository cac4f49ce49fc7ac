namespace Zorv.Network;

/// <summary>The player's own birthday, on which students congratulate.</summary>
public sealed class AccountBirthDayNetworkTask : SessionTask<AccountBirthDayRequest, AccountBirthDayResponse>
{
    public DateTime BirthDay { get; set; }

    /// <summary>The asking screen tells the player what was wrong.</summary>
    protected override bool ShowsErrorPopup => false;

    protected override AccountBirthDayRequest BuildRequest() => new() { BirthDay = BirthDay };

    protected override void Apply(AccountBirthDayResponse answer) => Account.AccountInfo.BirthDay = BirthDay;
}
