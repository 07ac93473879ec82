import '@babylonjs/core/Engines/Extensions/engine.renderTarget';
import '@babylonjs/core/Engines/Extensions/engine.renderTargetTexture';
import type { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { Constants } from '@babylonjs/core/Engines/constants';
import { Material } from '@babylonjs/core/Materials/material';
import { ShaderMaterial } from '@babylonjs/core/Materials/shaderMaterial';
import { RenderTargetTexture } from '@babylonjs/core/Materials/Textures/renderTargetTexture';
import { Vector2 } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { Mesh } from '@babylonjs/core/Meshes/mesh';
import { VertexData } from '@babylonjs/core/Meshes/mesh.vertexData';
import type { Scene } from '@babylonjs/core/scene';
import { createSchoolCamera } from 'zu_babylon/look/camera';
import { lightOf, nightOf } from 'zu_babylon/look/light';

/** Maximum change of the light (0: day, 1: night) for which the texture isn't rendered again. */
const LIGHT_TOLERANCE = 0.05;
const EPSILON = 0.001;

const VERTEX = `
attribute vec3 position;
varying vec2 place;
void main(void) { place = position.xy; gl_Position = vec4(position.xy, 0.0, 1.0); }`;

const FRAGMENT = `
#extension GL_EXT_frag_depth : enable
precision highp float;
varying vec2 place;
uniform vec2 moved; // offset in the texture, whose sides are 2 long
uniform vec2 grown; // size of the view as a share of the texture
uniform float nearer;
uniform sampler2D colours;
uniform highp sampler2D depths;
void main(void) {
    vec2 at = (place * grown + moved) * 0.5 + 0.5;
    gl_FragColor = vec4(texture2D(colours, at).rgb, 1.0);
    gl_FragDepthEXT = texture2D(depths, at).r + nearer;
}`;

/**
 * Renders the static meshes into a texture with a depth buffer. Later frames only draw that texture and the other
 * meshes. The camera never turns, so a small camera movement only shifts the texture.
 */
export class Backdrop {
    private readonly mesh: Mesh;
    private texture?: RenderTargetTexture;
    private readonly camera: FreeCamera;
    private readonly material: ShaderMaterial;
    private night = -1;
    private hasShadows?: boolean;
    private isDrawn = false;

    /**
     * @param margin share of the view's size that is rendered beyond each side, for camera movements
     * @param texelsPerPixel texels per screen pixel in each direction
     */
    constructor(
        private readonly scene: Scene,
        private readonly margin: number,
        private readonly texelsPerPixel: number,
    ) {
        this.camera = createSchoolCamera('backdropCamera', scene);
        scene.removeCamera(this.camera);
        this.material = this.createMaterial();
        this.mesh = this.createMesh();
    }

    private createMaterial(): ShaderMaterial {
        const source = { vertexSource: VERTEX, fragmentSource: FRAGMENT };
        const material = new ShaderMaterial('backdrop', this.scene, source, {
            attributes: ['position'],
            uniforms: ['moved', 'grown', 'nearer'],
            samplers: ['colours', 'depths'],
        });
        material.backFaceCulling = false;
        material.depthFunction = Constants.ALWAYS;
        material.transparencyMode = Material.MATERIAL_OPAQUE;
        material.onBindObservable.add(() => {
            const effect = material.getEffect();
            if (this.texture) effect.setDepthStencilTexture('depths', this.texture);
        });
        return material;
    }

    private createMesh(): Mesh {
        const mesh = new Mesh('backdrop', this.scene);
        const data = new VertexData();
        data.positions = [-1, -1, 0, 3, -1, 0, -1, 3, 0];
        data.indices = [0, 1, 2];
        data.applyToMesh(mesh);
        mesh.material = this.material;
        mesh.alwaysSelectAsActiveMesh = true;
        mesh.isPickable = false;
        return mesh;
    }

    /** Whether the texture shows everything that this camera sees, in the current light. */
    covers(camera: FreeCamera): boolean {
        if (!this.isDrawn || Math.abs(nightOf(this.scene) - this.night) > LIGHT_TOLERANCE) return false;
        if (lightOf(this.scene)?.hasShadows !== this.hasShadows) return false;
        const [right, up] = this.offsetOf(camera);
        const { orthoRight, orthoTop } = this.camera;
        return (
            Math.abs(right) + camera.orthoRight! <= orthoRight! + EPSILON &&
            Math.abs(up) + camera.orthoTop! <= orthoTop! + EPSILON
        );
    }

    /** Whether the texture was rendered for a wider view, and looks coarse in this one. */
    isCoarseFor(camera: FreeCamera): boolean {
        return camera.orthoTop! * (1 + 2 * this.margin) < this.camera.orthoTop! * 0.98;
    }

    /** Renders the meshes into the texture. Returns false while their materials aren't ready. */
    draw(camera: FreeCamera, meshes: AbstractMesh[]): boolean {
        const texture = this.prepareTexture();
        const { camera: own } = this;
        own.position.copyFrom(camera.position);
        own.minZ = camera.minZ;
        own.maxZ = camera.maxZ;
        const engine = this.scene.getEngine();
        const { width, height } = texture.getSize();
        own.orthoRight = (camera.orthoRight! * width) / (engine.getRenderWidth() * this.texelsPerPixel);
        own.orthoLeft = -own.orthoRight;
        own.orthoTop = (camera.orthoTop! * height) / (engine.getRenderHeight() * this.texelsPerPixel);
        own.orthoBottom = -own.orthoTop;
        texture.renderList = meshes;
        texture.activeCamera = own;
        this.isDrawn = texture.isReadyForRendering();
        if (!this.isDrawn) return false;
        this.drawShadows();
        texture.render();
        this.night = nightOf(this.scene);
        this.hasShadows = lightOf(this.scene)?.hasShadows;
        return true;
    }

    markOutdated(): void {
        this.isDrawn = false;
    }

    /** Updates the shadow maps. Must run before the texture is rendered, because it contains the shadows. */
    private drawShadows(): void {
        for (const light of this.scene.lights) {
            const map = light.getShadowGenerator()?.getShadowMap();
            if (map?._shouldRender()) map.render();
        }
    }

    /** Returns how far the camera has moved since the texture was rendered: right, up and forward. */
    private offsetOf({ position }: FreeCamera): [number, number, number] {
        const { m } = this.camera.computeWorldMatrix();
        const [x, y, z] = [
            position.x - this.camera.position.x,
            position.y - this.camera.position.y,
            position.z - this.camera.position.z,
        ];
        const along = (row: number) => x * m[row * 4] + y * m[row * 4 + 1] + z * m[row * 4 + 2];
        return [along(0), along(1), along(2)];
    }

    private prepareTexture(): RenderTargetTexture {
        const engine = this.scene.getEngine();
        // Rounds the margin on each side to whole pixels, so that the texels align with the pixels of the screen.
        const sized = (pixels: number) => (pixels + 2 * Math.round(pixels * this.margin)) * this.texelsPerPixel;
        const [width, height] = [sized(engine.getRenderWidth()), sized(engine.getRenderHeight())];
        const size = this.texture?.getSize();
        if (this.texture && size?.width === width && size.height === height) return this.texture;
        this.texture?.dispose();
        const options = {
            generateMipMaps: false,
            generateDepthBuffer: true,
            samplingMode: Constants.TEXTURE_BILINEAR_SAMPLINGMODE,
        };
        const texture = new RenderTargetTexture('backdrop', { width, height }, this.scene, options);
        // WebGL 1 only repeats textures whose sides are powers of two.
        texture.wrapU = Constants.TEXTURE_CLAMP_ADDRESSMODE;
        texture.wrapV = Constants.TEXTURE_CLAMP_ADDRESSMODE;
        texture.createDepthStencilTexture(0, false, false, 1, Constants.TEXTUREFORMAT_DEPTH24);
        this.texture = texture;
        this.material.setTexture('colours', texture);
        return texture;
    }

    /** Shifts the texture to the camera's current view, and returns the mesh that shows it. */
    place(camera: FreeCamera): AbstractMesh {
        const { orthoRight, orthoTop, minZ, maxZ } = this.camera;
        const { width, height } = this.texture!.getSize();
        const [right, up, ahead] = this.offsetOf(camera);
        // Rounds the shift to whole pixels, because the image would blur otherwise.
        const round = (offset: number, half: number, pixels: number) =>
            Math.round((offset / half) * (pixels / 2 / this.texelsPerPixel)) / (pixels / 2 / this.texelsPerPixel);
        this.material.setVector2('moved', new Vector2(round(right, orthoRight!, width), round(up, orthoTop!, height)));
        this.material.setVector2('grown', new Vector2(camera.orthoRight! / orthoRight!, camera.orthoTop! / orthoTop!));
        this.material.setFloat('nearer', -ahead / (maxZ - minZ));
        return this.mesh;
    }
}
