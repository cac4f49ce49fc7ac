/*
 * Checks the recruiting show and the signature that comes with it. The first test calls the show's
 * setup directly and reads back the order of students; the other two write the shared signature
 * file first, then skip the signature and look at what is left in the file or on the paper. The
 * file has to be written before the component or screen exists, so that its content is there when
 * it is read.
 */
using System.Numerics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>In the sample world, with the sample account.</summary>
[Collection(World.Collection)]
public sealed class RecruitTests(SampleWorld sample) : SampleScreenTest(sample)
{
    [Fact]
    public void Whom_the_server_drew_last_is_shown_last_whatever_the_order()
    {
        // GetAsync hands the screen over through a callback, so the test waits up to the limit for
        // the variable to be filled.
        UIGachaDirecting? show = null;
        Manager.GetAsync<UIGachaDirecting>(screen => show = screen);
        Assert.True(World.Until(() => show != null, 10));
        // Two arrivals and eight copies of 10006 make ten entries. Twenty rounds give an order
        // that differs from call to call the chance to put 10003 elsewhere than last.
        for (var i = 0; i < 20; i++)
        {
            show!.Initialize([10001, 10003], new() { [10006] = 8 }, 10003);
            Assert.Equal(10, show.CharacterIds.Count);
            Assert.Equal(10003, show.CharacterIds[^1]);
        }
    }

    [Fact]
    public void A_new_signature_replaces_the_saved_one_only_when_it_is_complete()
    {
        File.WriteAllText(GachaSignature.SignatureFilePath, "{ broken");
        var signature = new SceneObject("Signature").AddComponent<GachaSignature>();
        // The object stays inactive while the collider, the template and the callback are set, so
        // that activation finds them in place.
        signature.SceneObject.SetActive(false);
        signature.PaperCollider = Paper("Paper");
        signature.trailTemplate = Paper("Ink").AddComponent<SignatureStroke>();
        var isFinished = false;
        signature.OnFinish = () => isFinished = true;
        signature.SceneObject.SetActive(true);
        Assert.False(signature.HasSavedSignature);
        signature.OnClickSkip();
        Assert.True(World.Until(() => isFinished, 10), "nobody sees the end of the usual signature");
        // The file still begins with the broken text, so skipping wrote no new signature over it.
        Assert.StartsWith("{ broken", File.ReadAllText(GachaSignature.SignatureFilePath), StringComparison.Ordinal);
    }

    [Fact]
    public void What_was_signed_stands_on_the_paper_that_is_stamped()
    {
        // The signature is stored under the account's server id. Its single stroke has two points,
        // which is what the last check's Count > 1 looks for.
        File.WriteAllText(GachaSignature.SignatureFilePath, JsonService.SerializePlainObject(new Dictionary<string, StrokePosition[]>
        {
            [$"{ZorvAccount.Instance.AccountInfo.AccountServerId}"] = [new(0, Vector3.Zero), new(0, Vector3.UnitX * 50)],
        }));
        UIGachaDirecting? show = null;
        Manager.GetAsync<UIGachaDirecting>(screen => show = screen);
        Assert.True(World.Until(() => show != null, 10));
        show!.Initialize([10003], [], 10003);
        show.SceneObject.SetActive(true);
        var signature = show.GachaSignature!;
        signature.SceneObject.SetActive(true);
        signature.OnClickSkip();
        Assert.True(World.Until(() => signature.CurrentMode == GachaSignature.Mode.Finished, 10));
        Assert.Contains(show.nextTimelinePaperNormal!.GetComponentsInChildren<SignatureStroke>(includeInactive: true),
            static stroke => stroke.Points.Count > 1);
    }

    private static Widget Paper(string name)
    {
        var paper = new SceneObject(name).AddComponent<Widget>();
        paper.SetSize(new Vector2(1600, 1100));
        return paper;
    }
}
