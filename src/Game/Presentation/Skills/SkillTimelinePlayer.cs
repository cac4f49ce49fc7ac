namespace Zorv.Presentation;

/// <summary>Plays skills' scenes on a fighter's director, and tells the screen whose they are.</summary>
public sealed class SkillTimelinePlayer : Behaviour
{
    private static readonly List<SkillTimelinePlayer> CutinPlaylist = [];

    private EntityVisual? entityVisual;
    private TimelineDirector? playableDirector;
    private GroupTag entityGroupTag;
    private bool isShowExCutin;

    /// <summary>Nobody pauses right after it.</summary>
    public static long LastExSkillTimeLineStartFrame { get; private set; } = -1000;

    public static bool IsPlayingAny => CutinPlaylist.Count > 0;

    public static void CreateExSkillTransitionPlayer() => LastExSkillTimeLineStartFrame = -1000;

    public static void ReleaseExSkillTransitionPlayer() => CutinPlaylist.Clear();

    public void Initialize(GroupTag group, EntityVisual visual, TimelineDirector? director, bool showsBanner) =>
        (entityGroupTag, entityVisual, playableDirector, isShowExCutin) = (group, visual, director, showsBanner);

    protected override void OnDestroy() => CutinPlaylist.Remove(this);

    public void PlayPublicSkill(Timeline? playableAsset)
    {
        if (playableAsset == null || playableDirector == null)
            return;
        playableDirector.Timeline = playableAsset;
        playableDirector.Time = 0;
        playableDirector.Play();
    }
}
