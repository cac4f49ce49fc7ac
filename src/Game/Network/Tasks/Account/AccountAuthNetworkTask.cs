using System.Net.Sockets;

namespace Zorv.Network;

public sealed class AccountAuthResponseMessage : NetworkResponseMessage;

/// <summary>Names the device, and learns the player's identity and what is due today.</summary>
public sealed class AccountAuthNetworkTask : SessionTask<AccountAuthRequest, AccountAuthResponse>
{
    /// <summary>What found no room was told when it was mailed, not at the next login.</summary>
    protected override ServerNotificationFlag ExcludedFlags => ServerNotificationFlag.InventoryFullRewardMail;

    // The shops and systems that the server tells apart are those of phones.
    protected override AccountAuthRequest BuildRequest() => new()
    {
        DevId = Account.AccountInfo.DevId is { Length: > 0 } device ? device : null,
        AccessIP = NetworkService.GetIpAddress(AddressFamily.InterNetwork),
        DeviceModel = "undefined",
        DeviceSystemMemorySize = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20),
    };

    protected override void Apply(AccountAuthResponse answer)
    {
        GameMain.ServerBuild_Current = answer.CurrentVersion;
        GameMain.ServerBuild_Minimum = answer.MinimumVersion;
        GameMain.ServerBuild_IsDev = answer.IsDevelopment;
        GameMain.ServerBuild_UpdateRequired = answer.UpdateRequired;
        Account.Enter(answer.AccountDB?.ServerId ?? 0);
        Account.AccountInfo.EncryptedUID = answer.EncryptedUID ?? "";
        Account.AccountInfo.SyncAccountInfo(answer.SessionKey, answer.AccountDB);
        Account.AccountBillingInfo.Sync(answer);
        Account.Attendance.Sync(answer.AttendanceBookRewards, answer.AttendanceHistoryDBs);
        TTSService.URI = answer.TTSCdnUri ?? "";
        ClientTimeWatch.Instance.SyncServerTimeTicks(answer.ServerTimeTicks);
    }

    protected override BaseMessage Done(AccountAuthResponse answer) => new AccountAuthResponseMessage();
}
