/*
 * Offers the steps from which shows on the map are put together: banners, camera moves, lifting
 * fog, hiding the UI and playing a step's story. Most are coroutines, to be waited for one after
 * the other, and they act on the same Map, stage and CurrentViewingStep as the rest of the screen.
 * RefreshConquestState hands over to news, and SaveView writes down what the player has seen.
 */
using System.Collections;

namespace Zorv.Screens;

// What the shows ask for.
public sealed partial class UIConquest
{
    private const float BannerSeconds = 1.6f, NewsSeconds = 3.1f;

    private ConquestNews news = null!;

    public void RefreshConquestState(Action? finished) => news.Tell(finished);

    /// <summary>
    /// Needs CurrentStageDifficulty and CurrentViewingStep to be set already, as GoTo does before
    /// it calls this.
    /// </summary>
    internal void SaveView()
    {
        var seen = Seen;
        seen.EventContentId = seasonInfo.EventContentId;
        seen.StageDifficulty = CurrentStageDifficulty;
        seen.CurrentViewingStepDict![CurrentStageDifficulty] = CurrentViewingStep;
        seen.MaxOpenedStepDict![CurrentStageDifficulty] = MaxOpenedStep;
        Seasons.Save();
    }

    /// <summary>The map, the fog below it and all numbers, as far as that step.</summary>
    internal IEnumerator CoShowLand(int openedStep)
    {
        // The land is brought up to date first, as the numbers that follow are counted from Map.
        yield return Map!.CoSync(openedStep);
        mapBackgroundVisual?.SetFog(openedStep);
        RefreshConquestUI();
    }

    /// <summary>
    /// Steps count from 0 but are shown from 1, so step 0 reads as 1. The challenge has one name
    /// for all its steps.
    /// </summary>
    public string NameOfStep(int step) => CurrentStageDifficulty == StageDifficulty.VeryHard ? Word("UI_CONQUESTLOBBY_STEP_CHALLENGE")
        : ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_MANAGE_STEP", step + 1, LocalizeStep);

    public IEnumerator CoBanner(string title, string text) => CoBanner(title, text, "UIAni_Conquest_Banner", BannerSeconds);

    /// <summary>
    /// Waits for the given seconds, not for the end of the clip.
    /// </summary>
    private IEnumerator CoBanner(string title, string text, string clip, float seconds)
    {
        bannerTitle.Text = title;
        bannerText.Text = text;
        Banners.Play(clip);
        yield return new WaitSeconds(seconds);
    }

    /// <summary>
    /// Not an iterator itself: the alarm sounds as soon as this is called, and only the banner
    /// waits until the result is run.
    /// </summary>
    public IEnumerator CoPlayErosionAlarm(int step)
    {
        SoundManager.Instance.PlayUISound("CONQUEST_ALARM");
        return CoBanner(ScreenLooks.Localize("UI_CONQUEST_EROSION_NOTICE_AREA_TITLE", LocalizeSudden, LocalizeStep),
            ScreenLooks.Localize("UI_CONQUEST_EROSION_NOTICE_AREA_TEXT", step + 1, LocalizeStep));
    }

    public IEnumerator CoLookAt(ConquestTileVisual tile) => stage.Mover.CoPlayCameraTranslate(tile.Transform.Position, false);

    /// <summary>On this map; the view stays where another would be needed.</summary>
    public IEnumerator CoMoveToStep(int step)
    {
        if (step == CurrentViewingStep || !HasStep(step) || !IsSameMap(step))
            yield break;
        // Set before InitCamera and RefreshConquestUI, which both read it.
        CurrentViewingStep = step;
        InitCamera(false);
        RefreshConquestUI();
        // Ends only when the camera has come to rest, so that the next show starts on a still
        // view.
        while (stage.Mover.IsTranslating)
            yield return null;
    }

    /// <summary>
    /// The lock goes at once, even where there is no background whose fog could be lifted.
    /// </summary>
    public IEnumerator CoRemoveFog(int step)
    {
        stepLockRoot.SceneObject.SetActive(false);
        if (mapBackgroundVisual != null)
            yield return mapBackgroundVisual.CoRemoveFog(step);
    }

    /// <summary>
    /// Waiting means a single frame here.
    /// </summary>
    public IEnumerator CoShowUI(bool isShown, bool waits)
    {
        hud.SetActive(isShown);
        if (waits)
            yield return null;
    }

    public Camera MapCamera => stage.Camera;

    /// <summary>Back to the step that is looked at.</summary>
    public void LookAtStep() => InitCamera(true);

    /// <summary>The signs over enemies.</summary>
    public void ShowHexaUI(bool isShown) => TagRoot.SetActive(isShown);

    /// <summary>
    /// Replaces the camera of the step's own row until the screen closes. A step out of view gets
    /// it when InitCamera next runs there.
    /// </summary>
    public void OverrideCameraSetting(int step, long cameraSettingId)
    {
        cameraSettings[step] = cameraSettingId;
        if (step == CurrentViewingStep)
            InitCamera(false);
    }

    /// <summary>Shows keep the player's fingers off the map, but a story goes on by them.</summary>
    public IEnumerator CoPlayStepScenario(StageDifficulty difficulty, int step)
    {
        if (!Data.TryGetConquestMapExcel(seasonInfo.EventContentId, difficulty, step, out var row))
            yield break;
        // Open only while the story runs. It is closed afterwards whatever it was before, so this
        // belongs inside a show.
        UIManager.CanInputLayer[InputLayer.Animation] = true;
        yield return new Answer(done =>
            ScenarioTask.TellOnce(seasonInfo.OriginalEventContentId, [row.StepEnterScenarioGroupId], done));
        UIManager.CanInputLayer[InputLayer.Animation] = false;
    }
}
