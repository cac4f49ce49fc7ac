using System.Collections;

namespace Zorv.Screens;

/// <summary>Tells who uses her greatest skill: a banner on either side.</summary>
public sealed class UIExSkillPlayer : UIBase
{
    [Bind] public UIExSkillPortrait playerPortrait = null!;
    [Bind] public UIExSkillPortrait enemyPortrait = null!;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
        playerPortrait.SceneObject.SetActive(false);
        enemyPortrait.SceneObject.SetActive(false);
    }

    public void Play(long characterId, string skillName, bool isEnemy, bool isFormConversed) => (isEnemy ? enemyPortrait : playerPortrait).Play(characterId, skillName, isFormConversed);

    public override void Sample()
    {
        playerPortrait.Play(10001, "은빛 탄환", false);
    }
}

public sealed class UIExSkillPortrait : Behaviour
{
    [Bind] public Picture portrait = null!;
    [Bind] public Label skillNameLabel = null!;

    private Routine? playing;

    public long CharacterId { get; private set; }

    public bool IsFormConversed { get; private set; }

    public void Play(long characterId, string skillName, bool isFormConversed)
    {
        (CharacterId, IsFormConversed) = (characterId, isFormConversed);
        SceneObject.SetActive(true);
        StopRoutine(playing);
        UIService.SetCharacterParcelTexture(portrait, DataManager.Need<CharacterData>().GetCharacterData(characterId).TextureDir, false);
        skillNameLabel.Text = skillName;
        playing = StartRoutine(CoPlay());
    }

    private IEnumerator CoPlay()
    {
        if (GetComponent<ClipPlayer>() is { Clip: { } clip } player)
        {
            player.Stop();
            player.Play(clip.Name);
            yield return new WaitSeconds(clip.Length);
        }
        SceneObject.SetActive(false);
    }

    protected override void OnDisable() => StopAllRoutines();
}
