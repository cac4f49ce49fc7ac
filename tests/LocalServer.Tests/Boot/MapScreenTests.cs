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
        call.Change(Books.Stories).Histories.AddRange(new[] { 101, 102, 103, 104, 105, 106 }.Select(static episode =>
            new ScenarioHistoryDB { ScenarioUniqueId = episode, ClearDateTime = DateTime.UnixEpoch }));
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

    /// <summary>Answers whatever stands before the map, and moves the next team towards the goal, until that is true.</summary>
    private void Play(Func<bool> isOver) => Await(() =>
    {
        if (isOver())
            return true;
        if (!UIManager.CanInputLayer.CanInput)
            return false;
        if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
            story.OnTouch();
        else if (Stands<UIPopup_System>() && The<UIPopup_System>().OkButton is { SceneObject.ActiveInHierarchy: true } ok)
            ok.Tap();
        else if (Stands<UIPopup_System>())
            Assert.Fail(The<UIPopup_System>().MessageLabels[0].Text);
        else if (Stands<UICampaignVictory>())
            TapIfShown(The<UICampaignVictory>().confirmButton);
        else if (Stands<UIVictory>())
            TapIfShown(The<UIVictory>().showResultButton);
        else if (Stands<UIDefeat>())
            TapIfShown(The<UIDefeat>().showResultButton);
        else if (UIManager.Instance.IsOpened<UICampaign>() && Map.AirDropPopup.SceneObject.ActiveInHierarchy)
            Map.AirDropPopup.ButtonOk.Tap();
        else if (IsAsked && Map.Flow is { State: CampaignState.PlayerPhase } flow
            && flow.EchelonList.Find(static team => team.ActionCount > 0) is
            HexaUnit team)
            Move(flow, team);
        return false;
    }, 240);

    private static void TapIfShown(ZorvButton button)
    {
        if (button is { isColliderEnabled: true, SceneObject.ActiveInHierarchy: true })
            button.Tap();
    }

    private void Move(CampaignTask flow, HexaUnit team)
    {
        if (MapWalk.Next(flow.StageInfo!, flow.MainStageSave!, team.EntityId) is not HexLocation next)
            Map.TurnEndButton.Tap();
        else if (Map.CurSquad != team)
            Map.SelectSquad(team);
        else
            Tap(next);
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
        Play(Stands<UICampaign_Result>);
        Assert.False(UIManager.Instance.IsOpened<UICampaign>());
        The<UICampaign_Result>().Tap("exitButton");
        Await(static () =>
        {
            if (Stands<UIPopup_System>())
                Input.ReportKey(Key.Back);
            else if (Stands<UICampaignVictory>())
                TapIfShown(The<UICampaignVictory>().confirmButton);
            return Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>();
        });
        Assert.True(ZorvAccount.Instance.CampaignInfo.IsClearedEver(First));
        Assert.DoesNotContain(UIManager.Instance.OpenUIList, static screen => screen is UICampaign_Result or UICampaignVictory);
    }

    [Fact]
    public void An_episode_s_map_leads_on_to_what_the_story_tells_next()
    {
        GoHome(Prepare);
        TaskManager.Instance.GetOrAddTask<ScenarioModeTask>().StartScenarioMode(107);
        Play(static () => IsAsked && Map.Flow is ScenarioCampaignTask);
        Assert.Equal(3, Map.Flow.EchelonList.Count);
        Map.Tap("StartCampaignButton");
        Await(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase);
        Map.TacticSkipToggle.toggle.Value = true;
        Play(Stands<UICampaign_Result>);
        The<UICampaign_Result>().Tap("exitButton");
        Play(static () => ZorvAccount.Instance.ScenarioHistory.Cleared(107) && UIManager.CanInputLayer.CanInput
            && !UIManager.Instance.IsOpened<UIScenarioNew>() && !UIManager.Instance.IsOpened<UILoading>());
        Assert.DoesNotContain(UIManager.Instance.OpenUIList, static screen =>
            screen is UICampaign or UICampaign_Result or UICampaignVictory);
    }
}
