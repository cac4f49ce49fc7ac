using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Dungeons, from their lists through their battles and back.</summary>
[Collection(World.Collection)]
public sealed class DungeonRoadTests : PlayerAtHome
{
    /// <summary>Old enough for every dungeon, with tickets, and a team for each.</summary>
    private static void Prepare(ServerCall call)
    {
        call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 100_000)]);
        foreach (var type in new[] { EchelonType.WeekDungeonChaserA, EchelonType.WeekDungeonChaserB, EchelonType.WeekDungeonChaserC, EchelonType.WeekDungeonBlood, EchelonType.WeekDungeonFindGift, EchelonType.SchoolDungeonA, EchelonType.TimeAttack })
            StandReadyFor(call, type);
    }

    private static UIWeekDungeonStageUnit Row<T>(int index) where T : DungeonStageSelect => The<T>().GetComponentsInChildren<UIWeekDungeonStageUnit>().ElementAt(index);

    [Fact]
    public void A_school_s_dungeon_is_won_and_opens_the_next() => Win<UISchoolDungeonStageSelect>(static screen => screen.SetData(SchoolDungeonType.SchoolA));

    [Fact]
    public void A_dungeon_of_the_day_is_won_and_opens_the_next() =>
        Win<UIWeekDungeonStageSelect>(static screen => screen.SetData(DataManager.Need<WeekDungeonData>().GetOpenWeekDungeonTypes(AssetHost.ServerTime())));

    private void Win<T>(Action<T> fill) where T : DungeonStageSelect
    {
        GoHome(Prepare);
        UIManager.Instance.OpenAsync(fill);
        Await(Stands<T>);
        Assert.True(Row<T>(0).able.ActiveSelf && Row<T>(1).disable.ActiveSelf);
        Row<T>(0).enterButton.Tap();
        Await(Stands<UIWeekDungeonEnterPopup>);
        The<UIWeekDungeonEnterPopup>().Tap("enterButton");
        Await(Stands<UIFormation>);
        The<UIFormation>().Tap("ActionButton");
        Await(static () => Stands<UIVictory>() && The<UIVictory>().showResultButton.isColliderEnabled, 120);
        The<UIVictory>().Tap("showResultButton");
        Await(static () => The<UIVictory>().confirmButton.SceneObject.ActiveInHierarchy);
        The<UIVictory>().Tap("confirmButton");
        Await(static () => Stands<T>() && !UIManager.Instance.IsOpened<UILoading>(), 60);
        Assert.True(Row<T>(1).able.ActiveSelf);
    }
}
