namespace Zorv.Screens;

/// <summary>The leaders that still wait on the way of a chase, the nearest first.</summary>
public sealed class UIBattleChaserChampionsDisplay : Behaviour
{
    [Bind] public Picture[] thumbnails = [];

    /// <summary>The row shrinks whenever one of them has come.</summary>
    public void RefreshThumbnails()
    {
        var battle = TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle;
        var names = battle is null ? null : WeekDungeonTask.GetCharacterTexturesForChaser(battle);
        SceneObject.SetActive(names != null);
        var i = 0;
        foreach (var name in names ?? [])
        {
            if (i == thumbnails.Length)
                return;
            thumbnails[i].SceneObject.SetActive(true);
            UIService.SetRaidBossPortraitTexture(thumbnails[i++], name);
        }
        while (i < thumbnails.Length)
            thumbnails[i++].SceneObject.SetActive(false);
    }
}
