namespace Zorv.Assets;

/// <summary>
/// Decides once a frame which characters speak in a battle: one line each, less important ones turned down, a shared line by one of them.
/// </summary>
public sealed class BattleVoiceController : MonoSingleton<BattleVoiceController>
{
    private readonly Dictionary<uint, List<(EntityAudioController, VoicePlayInfo)>> SameVoiceInfoTable = [];

    /// <summary>In the order in which they first asked.</summary>
    private readonly OrderedDictionary<EntityAudioController, VoicePlayInfo> PlayList = [];
    private List<VoiceSourceObject>? PlayingList;
    private EntityAudioController? NextBestPriorityEntity;
    private int NextBestPriority;
    private int PlayBeaconCommandFrame = -1;

    /// <summary>Of the lines that play now; a line with a greater number is turned down.</summary>
    public int CurrentBestPriority { get; private set; }

    public float TurnDounwVolumeRate { get; private set; } = 0.5f;

    /// <summary>The speaker of the line that opens the battle does not say the first order's as well.</summary>
    public long BattleStartVoiceCharacterId { get; set; }

    /// <summary>The figures of the battle that runs.</summary>
    public Func<IEnumerable<EntityAudioController>> Entities { get; set; } = static () => [];

    public void Initialize()
    {
        CurrentBestPriority = int.MaxValue;
        TurnDounwVolumeRate = 0.5f;
        PlayList.Clear();
        SameVoiceInfoTable.Clear();
    }

    public void Clear()
    {
        Initialize();
        NextBestPriorityEntity = null;
        PlayingList = [];
        Entities = static () => [];
    }

    public void AddPlayList(EntityAudioController entityVisual, VoicePlayInfo voicePlayInfo)
    {
        if (PlayList.TryGetValue(entityVisual, out var known) && known.Priority < voicePlayInfo.Priority)
            return;
        PlayList[entityVisual] = voicePlayInfo;
        if (voicePlayInfo.Priority < NextBestPriority)
        {
            NextBestPriorityEntity = entityVisual;
            NextBestPriority = voicePlayInfo.Priority;
        }
    }

    public void AnimatorStateChanged(EntityAudioController entityVisual, VoicePlayInfo voicePlayInfo) =>
        AddPlayList(entityVisual, voicePlayInfo);

    public void OnPlayed(VoiceSourceObject sourceObject)
    {
        (PlayingList ??= []).Add(sourceObject);
        UpdateBestPriority();
    }

    public void OnStoped(VoiceSourceObject? sourceObject)
    {
        if (sourceObject == null || PlayingList?.Remove(sourceObject) != true)
            return;
        UpdateBestPriority();
    }

    public void UpdateBestPriority() =>
        CurrentBestPriority = PlayingList == null ? -1
        : PlayingList.Aggregate(0, static (best, playing) => Math.Min(best, playing.VoicePlayInfo?.Priority ?? 0));

    public bool AnyPlaying() => Entities().Any(static entity => entity.VoicePlayer is VoicePlayer player && player.IsPlaying());

    protected override void Update()
    {
        if (PlayList.Count == 0)
            return;
        UpdateBestPriority();
        SameVoiceInfoTable.Clear();
        foreach (var (entity, line) in PlayList)
        {
            if (entity == null || entity.VoicePlayer is not VoicePlayer player || player == null)
                continue;
            if (line.OnlyOne)
            {
                if (!SameVoiceInfoTable.TryGetValue(line.VoiceHash, out var same))
                    SameVoiceInfoTable[line.VoiceHash] = same = [];
                same.Add((entity, line));
                continue;
            }
            player.PlayVoice(line);
            if (CurrentBestPriority < line.Priority && NextBestPriority < line.Priority || NextBestPriorityEntity != null
                && NextBestPriorityEntity != entity)
                player.TurnDownVolume();
        }
        foreach (var same in SameVoiceInfoTable.Values)
        {
            var (entity, line) = same[Random.Shared.Next(same.Count)];
            entity.VoicePlayer!.PlayVoice(line);
        }
        PlayList.Clear();
        NextBestPriority = 0;
    }

    /// <summary>A logic effect has hit a character of the player's side. `isSilent` for passive effects that fire at once.</summary>
    public void OnLogicEffectHit(EntityAudioController target, EntityAudioController? attacker, uint effectNameHash, int dotIndex,
        bool isSilent)
    {
        if (dotIndex > 0 || isSilent || !target.IsPlayerCharacter())
            return;
        var voices = attacker == target ? target.LogicEffectSelfVoices : target.LogicEffectVoices;
        if (voices?.GetValueOrDefault(effectNameHash) is { Count: > 0 } lines)
            AddPlayList(target, lines[Random.Shared.Next(lines.Count)]);
    }

    /// <summary>One of the living students answers an order to move; once in a logic frame.</summary>
    public void PlayMoveToFormationBeacon(int logicFrame)
    {
        if (PlayBeaconCommandFrame == logicFrame)
            return;
        PlayBeaconCommandFrame = logicFrame;
        var able = Entities().Where(entity => entity.VoicePlayer is VoicePlayer player && !player.IsPlaying()
            && entity.Entity is { IsLivingStudent: true, IsPlayerSide: true } who
            && who.CharacterId != BattleStartVoiceCharacterId).ToArray();
        if (able.Length > 0)
            able[Random.Shared.Next(able.Length)].PlayBattleCommonVoice(VoiceEvent.BattleMoveToForamtionBeacon);
        BattleStartVoiceCharacterId = -1;
    }
}
