using System.Collections;

namespace Zorv.Screens;

// The land changes before the player's eyes: what the server has told and what the map's own state brings, in their order.
public sealed partial class UIConquest
{
    private const float BannerSeconds = 1.6f, NewsSeconds = 3.1f;

    private ConquestEventDisplayer conquestEventDisplayer = null!;

    /// <summary>Shows that wait for the map to which they belong.</summary>
    private List<ConquestDisplayInfo> switchedDisplayInfos = [];

    /// <summary>Runs when all has been shown, on another map if the player was taken there.</summary>
    private Action? refreshed;

    // One refresh at a time. What is asked for meanwhile comes behind it.

    public void RefreshConquestState(Action? finished)
    {
        refreshed += finished;
        if (isRefreshing)
            refreshAgain = true;
        else
            StartRoutine(CoRefreshState());
    }

    private IEnumerator CoRefreshState()
    {
        isRefreshing = true;
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            do
            {
                refreshAgain = false;
                yield return CoShowNews();
            }
            while (refreshAgain && !conquestEventDisplayer.NeedToChangeMap);
        }
        isRefreshing = false;
        if (conquestEventDisplayer.NeedToChangeMap)
        {
            switchedDisplayInfos = conquestEventDisplayer.ReservedDisplayInfos;
            var step = conquestEventDisplayer.StepToSwitch;
            conquestEventDisplayer.CacheClear();
            GoTo(CurrentStageDifficulty, step);
            yield break;
        }
        var finished = refreshed;
        refreshed = null;
        finished?.Invoke();
        if (hasEnding)
            TellEnding();
    }

    private IEnumerator CoShowNews()
    {
        if (Map == null)
            yield break;
        List<(ulong, long)> once = [];
        var news = CollectNews(once.AddRange);
        Map.SyncDB();
        Map.CacheClear();
        conquestEventDisplayer.PrepareConquestDisplayInfos(news);
        var opening = news.Find(static info => info.Type == ConquestDisplayType.StepOpen);
        var shownStep = opening == null ? MaxOpenedStep : (int)opening.GetParameterAsLong() - 1;
        yield return Map.CoSync(shownStep);
        mapBackgroundVisual?.SetFog(shownStep);
        RefreshConquestUI();
        // Before they are played: one that fails isn't tried again at each visit.
        Seen.AddTileMapEventDBs(once);
        SaveView();
        yield return conquestEventDisplayer.PlayConquestDisplayInfos(news);
        if (Map == null || conquestEventDisplayer.NeedToChangeMap)
            yield break;
        conquestEventDisplayer.CacheClear();
        yield return Map.CoSync(MaxOpenedStep);
        mapBackgroundVisual?.SetFog(MaxOpenedStep);
        hud.SetActive(true);
        ShowHexaUI(true);
        RefreshConquestUI();
        SaveView();
    }

    /// <summary>In the order of their numbers, and of several steps that open only the highest.</summary>
    private List<ConquestDisplayInfo> CollectNews(Action<List<(ulong, long)>> shown)
    {
        List<ConquestDisplayInfo> news = [.. switchedDisplayInfos, .. Conquest.ConquestDisplayInfos ?? []];
        switchedDisplayInfos = [];
        Conquest.ConquestDisplayInfos?.Clear();
        // The conditions look at the map, so it learns the state first.
        Map!.SyncDB();
        if (Conquest.MapDataContainer is ConquestTileMapDataContainer maps)
        {
            var seen = Seen.TileMapEventDBs;
            news.AddRange(maps.GetMapEnterDisplayInfo(CurrentStageDifficulty, CurrentViewingStep, seen, shown));
            news.AddRange(maps.GetSyncStateDisplayInfo(CurrentStageDifficulty, CurrentViewingStep, seen, shown));
            news = [.. news.OrderBy(static info => info.DisplayOrder),
                .. maps.GetSyncStateDisplayInfosFromOtherMaps(CurrentStageDifficulty, CurrentViewingStep, seen, shown)];
        }
        var last = news.Where(static info => info.Type == ConquestDisplayType.StepOpen).OrderBy(static info => info.GetParameterAsLong()).LastOrDefault();
        news.RemoveAll(info => info.Type == ConquestDisplayType.StepOpen && info != last);
        return news;
    }

    private void SaveView()
    {
        var seen = Seen;
        seen.EventContentId = seasonInfo.EventContentId;
        seen.StageDifficulty = CurrentStageDifficulty;
        seen.CurrentViewingStepDict![CurrentStageDifficulty] = CurrentViewingStep;
        seen.MaxOpenedStepDict![CurrentStageDifficulty] = MaxOpenedStep;
        Seasons.Save();
    }

    // What the shows ask for.

    public string NameOfStep(int step) => CurrentStageDifficulty == StageDifficulty.VeryHard ? Word("UI_CONQUESTLOBBY_STEP_CHALLENGE")
        : ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_MANAGE_STEP", step + 1, LocalizeStep);

    public IEnumerator CoBanner(string title, string text) => CoBanner(title, text, "UIAni_Conquest_Banner", BannerSeconds);

    private IEnumerator CoBanner(string title, string text, string clip, float seconds)
    {
        bannerTitle.Text = title;
        bannerText.Text = text;
        Banners.Play(clip);
        yield return new WaitSeconds(seconds);
    }

    public IEnumerator CoLookAt(ConquestTileVisual tile) => mover.CoPlayCameraTranslate(tile.Transform.Position, false);

    /// <summary>On this map; the view stays where another would be needed.</summary>
    public IEnumerator CoMoveToStep(int step)
    {
        if (step == CurrentViewingStep || !HasStep(step) || !IsSameMap(step))
            yield break;
        CurrentViewingStep = step;
        InitCamera(false);
        RefreshConquestUI();
        while (mover.IsTranslating)
            yield return null;
    }

    public IEnumerator CoRemoveFog(int step)
    {
        stepLockRoot.SetActive(false);
        if (mapBackgroundVisual != null)
            yield return mapBackgroundVisual.CoRemoveFog(step);
    }

    public IEnumerator CoShowUI(bool isShown, bool waits)
    {
        hud.SetActive(isShown);
        if (waits)
            yield return null;
    }

    /// <summary>The signs over enemies.</summary>
    public void ShowHexaUI(bool isShown) => TagRoot.SetActive(isShown);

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
        UIManager.CanInputLayer[InputLayer.Animation] = true;
        yield return new Answer(done =>
            ScenarioTask.TellOnce(seasonInfo.OriginalEventContentId, [row.StepEnterScenarioGroupId], done));
        UIManager.CanInputLayer[InputLayer.Animation] = false;
    }
}
