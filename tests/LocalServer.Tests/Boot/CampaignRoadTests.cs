/*
 * Plays one stage from the lobby to victory and checks how the stage list reports it: stars on the
 * won stage and an unlock sign on the next, shown on the first return and not on a later visit. A
 * watcher component counts the frames in which those animations run while the test steps through
 * the windows. The test zeroes its counters before the parts it measures, so their values mean
 * something only from the last reset on.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>From the lobby through the hub and a chapter into a battle, and what the list of stages tells afterwards.</summary>
[Collection(World.Collection)]
public sealed class CampaignRoadTests : PlayerAtHome
{
    private const long First = 1011101, Second = 1011102;

    /// <summary>Counts the frames in which the list tells its news.</summary>
    private sealed class Watch : Behaviour
    {
        public int Stars { get; set; }

        public int Unlocks { get; set; }

        protected override void Update()
        {
            // Row asks for the stage list itself, so nothing is looked up while that window is
            // closed.
            if (!UIManager.Instance.IsOpened<UIStageSelect>())
                return;
            Stars += IsPlaying<StageClearIconPlayer>(First, static icon => icon.iconAnimation) ? 1 : 0;
            Unlocks += IsPlaying<StageOpenConditionController>(Second, static sign => sign.unlockAnimation) ? 1 : 0;
        }

        /// <summary>
        /// A row that is not there, or a part without its clip, counts as not playing.
        /// </summary>
        private static bool IsPlaying<T>(long stage, Func<T, ClipPlayer?> clips) where T : Component =>
            Row(stage)?.GetComponentsInChildren<T>().Any(part => clips(part)?.IsPlaying() == true) == true;
    }

    private static UIStageSelectItemActive? Row(long stage) =>
        The<UIStageSelect>().FindListItem(stage)?.GetComponentInParent<UIStageSelectItemActive>();

    [Fact]
    public void A_won_stage_plays_its_stars_and_opens_the_next_once()
    {
        GoHome();
        var watch = new SceneObject("watch", Scenes.Kept).AddComponent<Watch>();
        UIManager.Instance.OpenAsync<UIWork>();
        Await(Stands<UIWork>);
        The<UIWork>().Tap("missionButton");
        Await(static () => Stands<UIStageSelect>() && Row(First) is { isOpen: true } && Row(Second) is { isOpen: false });
        Row(First)!.ItemList[0].Tap("EnterButton");
        Await(Stands<UIPopup_StageInfo_New>);
        The<UIPopup_StageInfo_New>().Tap("okButton");
        Await(static () => Stands<UIFormation>() && The<UIFormation>().UIEchelonInfo is { Init: true, SavesRunning: 0 });
        // Whatever the sign played before the battle must not pass for the unlock that the victory
        // brings.
        watch.Unlocks = 0;
        The<UIFormation>().Tap("ActionButton");
        Await(static () => Stands<UIVictory>() && The<UIVictory>().showResultButton.isColliderEnabled, 120);
        The<UIVictory>().Tap("showResultButton");
        // Popups come in no fixed order here, so each poll answers whichever one stands until the
        // list is back and loading is over.
        Await(static () =>
        {
            if (Stands<UIStageMissionPopup>())
                Input.ReportKey(Key.Back);
            else if (Stands<UIVictory>() && The<UIVictory>().confirmButton.SceneObject.ActiveInHierarchy)
                The<UIVictory>().Tap("confirmButton");
            return Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>();
        });
        world.Frames(300);
        // More than five counted frames show that the animations really ran and did not merely
        // flash up.
        Assert.True(watch.Stars > 5 && watch.Unlocks > 5, $"{watch.Stars} {watch.Unlocks}");
        Assert.True(Row(First)!.SceneObject.ActiveInHierarchy && Row(Second)!.isOpen);

        watch.Stars = 0;
        watch.Unlocks = 0;
        // The second visit must find the stage open without telling the news again, hence two
        // zeros beside a true.
        ComeAgain();
        UIManager.Instance.OpenAsync<UIStageSelect>();
        Await(Stands<UIStageSelect>);
        world.Frames(300);
        Assert.Equal((0, 0, true), (watch.Stars, watch.Unlocks, Row(Second)!.isOpen));
    }
}
