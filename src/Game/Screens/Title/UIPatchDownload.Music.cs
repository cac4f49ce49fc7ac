using System.Collections;

namespace Zorv.Screens;

/// <summary>The title's music starts before any table is there, so its row is made here.</summary>
public sealed partial class UIPatchDownload
{
    private const float LoopEnd = 90.666f;

    private BGMExcel? bgmExcel;

    public IEnumerator StartBGM()
    {
        using var section = new SectionProfiler("UIPatchDownload.StartBGM");
        yield return SoundManager.Instance.CoInitialize();
        BGMPlayer.Instance.Initialize();
        BGMPlay();
    }

    public void BGMPlay()
    {
        bgmExcel = CreateBGMExcel();
        BGMPlayer.Instance.Play(bgmExcel);
    }

    /// <summary>A row of the music table, stored as the table's file would store it.</summary>
    public static BGMExcel CreateBGMExcel()
    {
        var (id, name) = UIManager.Instance.Get<UITitleVideoPlay>() is { PlayDefault: true } ? UITitleVideoPlay.DefaultAudio
            : UITitleVideoPlay.GetAudioConfigs();
        var file = TableFile.Build(TableCatalog.Find("BGM")!,
        [
            new Dictionary<string, object?>
            {
                ["Id"] = id, ["ProductionStep"] = ProductionStep.Release, ["Path"] = "Audio/BGM/" + name,
                ["Volume"] = 1f, ["LoopEndTime"] = id == UITitleVideoPlay.DefaultAudio.Id ? 0 : LoopEnd, ["LoopTranstionTime"] = 0.2f,
            },
        ]);
        return DataManager.ParseFlatData<BGMExcelTable>(file).DataList(0)!.Value;
    }
}
