<div style="width: 100%; height: 100px; background-color: rgba(207, 186, 186, 1); align-content: flex-start">
    <span style="color: rgba(128, 128, 128, 1)">{{it.text}}</span>
</div>
