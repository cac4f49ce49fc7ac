using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A map as its player plays it: from the list of stages to the list of stages.</summary>
[Collection(World.Collection)]
public sealed class MapScreenTests : PlayerAtHome
{
    private const long First = 1011105;

    private static UICampaign Map => The<UICampaign>();

    /// <summary>The player is asked for an order.</summary>
    private static bool IsAsked => Stands<UICampaign>() && Map.Flow is { IsPlaying: false }
        && UIManager.Instance.OpenUIList.Last(static screen => screen is not UIOperator) == Map;

    private static void Prepare(ServerCall call)
    {
        WinAll(call);
        call.Change(Books.Stages).Histories.RemoveAll(static history =>
            DataManager.Need<CampaignData>().GetStageInfo(history.StageUniqueId)?.ContentType == ContentType.CampaignMainStage);
        foreach (var student in call.Change(Books.Characters))
            student.Level = 60;
    }

    private void Tap(HexLocation place)
    {
        var pixel = Map.PixelOf(Map.Map.HexaTileVisualMap[place]);
        Input.Report(0, TouchPhase.Began, pixel);
        Input.Report(0, TouchPhase.Ended, pixel);
        world.Frames(5);
    }

    private void Enter(long stage)
    {
        UIManager.Instance.OpenAsync<UIStageSelect>(list => list.ApplyShortcut(DataManager.Need<CampaignData>().GetStageInfo(stage)!));
        Await(() => Stands<UIStageSelect>() && The<UIStageSelect>().FindListItem(stage) != null);
        world.Frames(60);
        if (!Stands<UIPopup_StageInfo_New>())
            The<UIStageSelect>().FindListItem(stage)!.Tap("EnterButton");
        Await(Stands<UIPopup_StageInfo_New>);
        The<UIPopup_StageInfo_New>().Tap("okButton");
        Await(static () =>
        {
            // It explains itself on the first visit.
            if (Stands<UIInformationPopup>())
                Input.ReportKey(Key.Back);
            return IsAsked;
        });
    }

    private void Deploy()
    {
        Tap(Map.Map.HexaTileVisualList.First(static tile => tile.Data is { StartTile: true, Unit: null }).Data.Location);
        Await(static () => Stands<UIFormation>() && The<UIFormation>().UIEchelonInfo is { Init: true, SavesRunning: 0 });
        The<UIFormation>().Tap("ActionButton");
        Await(static () => IsAsked);
    }

    [Fact]
    public void A_map_is_entered_played_and_won()
    {
        GoHome(Prepare);
        Enter(First);
        Deploy();
        Assert.Single(Map.Flow.EchelonList);
        Map.Tap("StartCampaignButton");
        Await(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase);
        Map.TacticSkipToggle.toggle.Value = true;
        for (var i = 0; i < 20 && !UIManager.Instance.IsOpened<UICampaign_Result>(); i++)
        {
            var flow = Map.Flow;
            if (MapWalk.Next(flow.StageInfo!, flow.MainStageSave!, 1) is HexLocation next)
                Tap(next);
            Await(static () =>
            {
                if (UIManager.Instance.IsOpened<UICampaign>() && Map.AirDropPopup.SceneObject.ActiveInHierarchy
                    && UIManager.CanInputLayer.CanInput)
                    Map.AirDropPopup.Tap("ButtonOk");
                if (Stands<UIVictory>() && The<UIVictory>() is
                    { showResultButton: { isColliderEnabled: true, SceneObject.ActiveInHierarchy: true } button })
                    button.Tap();
                return Stands<UICampaign_Result>() || IsAsked && Map.Flow.State == CampaignState.PlayerPhase;
            }, 120);
        }
        Await(Stands<UICampaign_Result>);
        Assert.False(UIManager.Instance.IsOpened<UICampaign>());
        The<UICampaign_Result>().Tap("exitButton");
        Await(static () =>
        {
            if (Stands<UICampaignVictory>() && The<UICampaignVictory>().confirmButton.SceneObject.ActiveInHierarchy)
                The<UICampaignVictory>().Tap("confirmButton");
            else if (Stands<UIPopup_System>())
                Input.ReportKey(Key.Back);
            return Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>();
        });
        Assert.True(ZorvAccount.Instance.CampaignInfo.IsClearedEver(First));
        Assert.DoesNotContain(UIManager.Instance.OpenUIList, static screen => screen is UICampaign_Result or UICampaignVictory);
    }
}
