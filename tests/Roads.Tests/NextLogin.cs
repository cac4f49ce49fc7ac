using Zorv.LocalServer.Tests;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>What the client knows at a road's end is what it is told at the next login: no answer forgot a change, and no screen made one up.</summary>
[Collection(World.Collection)]
public sealed class NextLogin
{
    /// <summary>What is only worked out or asked for when a screen needs it, and what the player has seen there.</summary>
    private static readonly string[] MayDiffer =
    [
        "Mission.filledAt", "Mission.isMissionToastReady", "Mission.MissionContentList[0].db.StartTime", ".character.", "FriendInfoObject.IdCardBackgroundDBs", "FriendInfoObject.ReceivedFriendRequest", "MailBox.ReadMails",
        "MailBox.IsReadBox", "EchelonInfo.PresetGroupDBs", "Mission.CurrentMissionContent", ".skillLevels[", ".skillIngredients[", "ScenarioHistory.LastSelectedVolumeId",
    ];

    [Theory]
    [MemberData(nameof(Road.Ours), MemberType = typeof(Road))]
    public void Finds_all_that_a_road_has_changed(string name)
    {
        var played = Ending.Of(name);
        var trouble = new Trouble(null, default);
        using var again = new Device(trouble, played.Folder);
        var fault = TroubleWalk.Walk(again, trouble, Road.Load("Return"));
        Assert.True(fault == null, fault);
        var differences = SecondLook.Compare(played.Known, SecondLook.Read(ZorvAccount.Instance)).FindAll(static line => !MayDiffer.Any(line.Contains));
        Assert.True(differences.Count == 0, string.Join('\n', differences.Take(40)));
    }
}
