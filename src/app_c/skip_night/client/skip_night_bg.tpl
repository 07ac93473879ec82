<div class="cover">
    <app_c-close-close></app_c-close-close>
</div>
