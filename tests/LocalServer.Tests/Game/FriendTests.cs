namespace Zorv.LocalServer.Tests;

public sealed class FriendTests
{
    /// <summary>Half of the neighbours think for a while: by then, more may have been asked than there is room for.</summary>
    [Fact]
    public void Whoever_accepts_when_the_list_is_full_waits_for_a_place()
    {
        using var guest = new Guest();
        for (var neighbour = 900_000_001; neighbour <= 900_000_040; neighbour++)
            guest.Ask<FriendSendFriendRequestResponse>(new FriendSendFriendRequestRequest { TargetAccountId = neighbour });
        guest.Now = guest.Now.AddHours(2);
        var full = guest.Ask<FriendListResponse>(new FriendListRequest());
        Assert.Equal((30, 10), (full.FriendDBs!.Length, full.SentRequestFriendDBs!.Length));
        guest.Ask<FriendRemoveResponse>(new FriendRemoveRequest { TargetAccountId = full.FriendDBs[0].AccountId });
        var next = guest.Ask<FriendListResponse>(new FriendListRequest());
        Assert.Equal((30, 9), (next.FriendDBs!.Length, next.SentRequestFriendDBs!.Length));
    }
}
