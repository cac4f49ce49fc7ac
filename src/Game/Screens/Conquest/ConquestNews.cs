using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// The land changes before the player's eyes: what the server has told and what the map's own state brings, in their order. One telling at a
/// time, and what is asked for meanwhile comes behind it.
/// </summary>
public sealed class ConquestNews(UIConquest screen)
{
    private const float LongestCover = 3, SightSeconds = 0.4f;

    private readonly ConquestEventDisplayer displayer = new(screen);

    /// <summary>Shows that wait for the map to which they belong.</summary>
    private List<ConquestDisplayInfo> waiting = [];

    /// <summary>Runs when all has been shown, on another map if the player was taken there.</summary>
    private Action? finished;

    private bool isAskedAgain;

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    public bool IsTelling { get; private set; }

    public void Tell(Action? done)
    {
        finished += done;
        if (IsTelling)
            isAskedAgain = true;
        else
            screen.StartRoutine(CoTell());
    }

    /// <summary>Behind the telling that comes next.</summary>
    public void Afterwards(Action done) => finished += done;

    /// <summary>At a player's first visit nothing has happened yet but this.</summary>
    public IEnumerator CoOpenLand() => displayer.CoPlayStepOpen(0);

    /// <summary>The screen closes. What waits for another map is kept.</summary>
    public void Stop()
    {
        displayer.CacheClear();
        IsTelling = false;
        isAskedAgain = false;
    }

    /// <summary>Another season's land comes.</summary>
    public void Forget()
    {
        finished = null;
        waiting = [];
    }

    private IEnumerator CoTell()
    {
        IsTelling = true;
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            do
            {
                isAskedAgain = false;
                yield return CoShow();
            }
            while (isAskedAgain && !displayer.NeedToChangeMap);
        }
        IsTelling = false;
        if (displayer.NeedToChangeMap)
        {
            waiting = displayer.ReservedDisplayInfos;
            var step = displayer.StepToSwitch;
            displayer.CacheClear();
            screen.GoTo(screen.CurrentStageDifficulty, step);
            yield break;
        }
        var done = finished;
        finished = null;
        done?.Invoke();
        screen.TellEnding();
    }

    private IEnumerator CoShow()
    {
        if (screen.Map is not ConquestTileMapVisual map)
            yield break;
        List<(ulong, long)> once = [];
        var news = Collect(map, once.AddRange);
        map.SyncDB();
        map.CacheClear();
        displayer.PrepareConquestDisplayInfos(news);
        var opening = news.Find(static info => info.Type == ConquestDisplayType.StepOpen);
        yield return screen.CoShowLand(opening == null ? screen.MaxOpenedStep : (int)opening.GetParameterAsLong() - 1);
        // Before they are played: one that fails isn't tried again at each visit.
        screen.LocalSaveData.AddTileMapEventDBs(once);
        screen.SaveView();
        if (news.Count > 0)
            yield return CoWaitForSight();
        yield return displayer.PlayConquestDisplayInfos(news);
        if (screen.Map == null || displayer.NeedToChangeMap)
            yield break;
        displayer.CacheClear();
        yield return screen.CoShowUI(true, false);
        screen.ShowHexaUI(true);
        yield return screen.CoShowLand(screen.MaxOpenedStep);
        screen.SaveView();
    }

    /// <summary>After a battle the land comes behind the loading screen, and what has changed would be over before it goes.</summary>
    private static IEnumerator CoWaitForSight()
    {
        for (var waited = 0f; waited < LongestCover && UIManager.Instance.IsCovered; waited += Time.UnscaledDelta)
            yield return null;
        yield return new WaitSeconds(SightSeconds);
    }

    /// <summary>In the order of their numbers, and of several steps that open only the highest.</summary>
    private List<ConquestDisplayInfo> Collect(ConquestTileMapVisual map, Action<List<(ulong, long)>> shown)
    {
        List<ConquestDisplayInfo> news = [.. waiting, .. Conquest.ConquestDisplayInfos ?? []];
        waiting = [];
        Conquest.ConquestDisplayInfos?.Clear();
        // The conditions look at the map, so it learns the state first.
        map.SyncDB();
        if (Conquest.MapDataContainer is ConquestTileMapDataContainer maps)
        {
            var (difficulty, step, seen) = (screen.CurrentStageDifficulty, screen.CurrentViewingStep, screen.LocalSaveData.TileMapEventDBs);
            news.AddRange(maps.GetMapEnterDisplayInfo(difficulty, step, seen, shown));
            news.AddRange(maps.GetSyncStateDisplayInfo(difficulty, step, seen, shown));
            news = [.. news.OrderBy(static info => info.DisplayOrder), .. maps.GetSyncStateDisplayInfosFromOtherMaps(difficulty, step, seen, shown)];
        }
        var last = news.Where(static info => info.Type == ConquestDisplayType.StepOpen).OrderBy(static info => info.GetParameterAsLong())
            .LastOrDefault();
        news.RemoveAll(info => info.Type == ConquestDisplayType.StepOpen && info != last);
        return last == null ? news : Opened(news, last);
    }

    /// <summary>On a device that knows nothing yet all comes at once: what was completed on a step waits until its fog has gone.</summary>
    private static List<ConquestDisplayInfo> Opened(List<ConquestDisplayInfo> news, ConquestDisplayInfo opening)
    {
        var early = news.TakeWhile(info => info != opening).Where(info =>
            info.Type is ConquestDisplayType.StepComplete or ConquestDisplayType.StepObjectComplete
            && info.GetParameterAsLong() >= opening.GetParameterAsLong()).ToList();
        news.RemoveAll(early.Contains);
        news.InsertRange(news.IndexOf(opening) + 1, early);
        return news;
    }
}
