namespace Zorv.Presentation;

/// <summary>
/// One of the fighters says a line: the leader before a fight, any that still stands after it. One voice a timeline;
/// its first such clip has `IsInit`.
/// </summary>
public sealed class TimeLineBattleVoiceController : TimelineClip
{
    public enum Character
    {
        Main = 0,
        Sub = 1,
    }

    public enum Type
    {
        Start = 0,
        End = 1,
    }

    /// <summary>Somebody has spoken since the last clip with `IsInit`.</summary>
    public static bool IsPlay { get; set; }

    public bool IsInit { get; set; }
    public Character CharacterType { get; set; }
    public Type SequenceType { get; set; }

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track)
    {
        if (IsInit)
            IsPlay = false;
        return new StartAction(Speak);
    }

    private void Speak()
    {
        if (IsPlay || !TaskManager.IsAlive
            || TaskManager.Instance.GetTask<ZorvBattleTask>() is not { Battle.PlayerGroup: PlayerGroup team } task)
            return;
        if (SequenceType == Type.End)
        {
            if (Pick(CharacterType == Character.Sub ? team.Supporters.Where(IsStudent)
                : team.AliveCharacters.Where(IsStudent)) is BattleEntity winner)
                Play(VoiceEvent.BattleVictoryTimeline, IdOf(winner), null);
        }
        else if (team.Leader is BattleEntity leader && leader is SupportActor == (CharacterType == Character.Sub))
        {
            var id = IdOf(leader);
            BattleVoiceController.Instance.BattleStartVoiceCharacterId = id;
            Play(VoiceEvent.BattleStartTimeline, id,
                task.Handler!.ActorComponent.Actors.FirstOrDefault(actor => actor.Character == leader)?.SceneObject);
        }
    }

    private static bool IsStudent(BattleEntity fighter) => fighter.TacticEntityType == TacticEntityType.Student
        && fighter is Battles.Character { IsNPC: false } or SupportActor { IsNPC: false };

    private static BattleEntity? Pick(IEnumerable<BattleEntity> candidates) =>
        candidates.ToArray() is { Length: > 0 } found ? found[Random.Shared.Next(found.Length)] : null;

    private static long IdOf(BattleEntity fighter) =>
        fighter switch { Battles.Character character => character.CharacterId, SupportActor actor => actor.CharacterId, _ => 0 };

    /// <summary>Heard from where the speaker stands; without one, from everywhere.</summary>
    private static void Play(VoiceEvent line, long characterId, SceneObject? speaker) =>
        AudioService.CreateCommonVoicePlayInfo(line, characterId, voice =>
    {
        if (voice == null)
            return;
        IsPlay = true;
        if (speaker != null)
            speaker.GetOrAddComponent<VoicePlayer>().PlayVoice(voice);
        else
            SoundManager.Instance.PlayVoice(voice.SoundClip);
    });
}

/// <summary>
/// The line that goes with a student's own skill, spoken in the skill's cut-in or in the battle. What the cut-in has just said
/// isn't said again.
/// </summary>
public sealed class TimeLineExSkillVoiceController : TimelineClip
{
    private static string recentCutInKey = "";

    /// <summary>The takes of the line, of which one is drawn.</summary>
    public int MinFileIndex { get; set; } = 1;
    public int MaxFileIndex { get; set; } = 3;

    /// <summary>The same for the line's clip in the cut-in and that in the battle.</summary>
    public string key { get; set; } = "";

    public bool IsCutIn { get; set; }
    public AudioSourceData? AudioData { get; set; }

    internal static string GetVoicePath(string name, bool isCutIn, int min, int max)
    {
        var voice = AudioService.ModelNameToVoiceName(name);
        return $"Audio/VOC_JP/JP_{voice}/{voice}{(isCutIn ? "_ExSkill_" : "_ExSkill_Level_")}{Random.Shared.Next(min, Math.Max(min, max) + 1)}";
    }

    /// <summary>The skill's timeline lies below its fighter, whose name leads to her voice.</summary>
    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) =>
        AudioData != null && director.Transform.Parent?.SceneObject is SceneObject fighter
        ? new Voice(this, fighter, GetVoicePath(fighter.Name, IsCutIn, MinFileIndex, MaxFileIndex)) : null;

    private sealed class Voice(TimeLineExSkillVoiceController clip, SceneObject fighter, string file) : TimelineBehaviour
    {
        private Routine? cutIn;

        protected override void OnPlay(TimelineDirector director)
        {
            if (clip.IsCutIn)
                SpeakInCutIn();
            else
                SpeakInBattle();
        }

        private void SpeakInCutIn()
        {
            if (cutIn is { IsDone: false })
                return;
            recentCutInKey = clip.key;
            MediaService.LoadVoiceAsync(file, voice =>
            {
                if (voice != null)
                    cutIn = SoundManager.Instance.PlaySkillCutinVoice(clip.AudioData!, 1, voice, null);
            });
        }

        private void SpeakInBattle()
        {
            if (recentCutInKey != "" && recentCutInKey == clip.key)
            {
                recentCutInKey = "";
                return;
            }
            if (fighter == null || IsEnemy())
                return;
            fighter.GetOrAddComponent<VoicePlayer>().PlayVoice(file, clip.AudioData!.Volume);
        }

        private bool IsEnemy() =>
            TaskManager.IsAlive && TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle is { PlayerGroup: PlayerGroup team }
            && fighter.GetComponent<CharacterVisual>()?.Character is Character shown && shown.GroupTag != team.GroupTag;
    }
}
